#pragma once

// What the module keeps beside the records - the list of references, the type infos of users' attributes, the way to
// the settings - follows the objects that are in a drawing, also by undo and redo, and when they trade ids.
void followObjects();
void leaveObjects();
