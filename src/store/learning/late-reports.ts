// Each reports what nobody could be told when it happened.
import './reading'
import './reports'
