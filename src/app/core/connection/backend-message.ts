export { failureText as backendMessage } from './failure-text';
