#pragma once

// Small switches of the host that modules ask for when they start.

// The solid modeler: only whether it runs.
bool oxdbIsModelerStarted();
void oxdbModelerStart();
void oxdbModelerEnd();

// Changes nothing: change notices are always the full ones here.
void oxdbUseEnhancedModifiedNotification(bool use);
