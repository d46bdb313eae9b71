// Values of the game that a designer changes without building it: one JSON object by settings group,
// for example {"rules": {"researchSeconds": 300}}. The designer's tool replaces the text between the markers.
globalThis.OrvaneRiVoDefaults = /* SETTINGS_JSON_BEGIN */
{}
/* SETTINGS_JSON_END */;
