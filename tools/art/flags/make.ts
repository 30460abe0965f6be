import { unitedStates } from "./drawn/unitedStates";
console.log(Object.keys(unitedStates).length);
