#pragma once

// Simple switches of the host that modules use when they start.

// The solid modeler. This only records whether it is running.
bool oxdbIsModelerStarted();
void oxdbModelerStart();
void oxdbModelerEnd();

// Has no effect, because notifications about changes are always detailed here.
void oxdbUseEnhancedModifiedNotification(bool use);
