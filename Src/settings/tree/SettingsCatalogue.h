#pragma once

// Once, when the module starts: from then on the settings have names and type infos.
void registerDrawingSettings();
void registerLandXmlSettings();
