#pragma once

// This module keeps some data in memory that depends on the objects in a drawing: the list of data references, the type
// infos of user-defined attributes, and the ids of the settings nodes. After `startFollowingObjects`, this data is
// updated whenever an object is added to or removed from the drawing. This includes undo, redo and the swapping of ids.
// Entities that depend on the drawing's unit or scale are also drawn again when undo or redo changes these.
// `stopFollowingObjects` ends these updates.
void startFollowingObjects();
void stopFollowingObjects();
