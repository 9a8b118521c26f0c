/*
 * Tracks which owner is being constructed, so that scopes can join it, and closes them all in
 * EndTasks.
 */
#include "engine/task/TaskOwner.h"

#include "engine/task/Task.h"

static TaskOwner* underConstruction = nullptr;

// Runs before the fields of derived classes are built, so their scopes find this owner.
TaskOwner::TaskOwner() { underConstruction = this; }

TaskOwner::~TaskOwner()
{
	if (underConstruction == this)
		underConstruction = nullptr;
}

TaskOwner::Building::Building() : _outer(underConstruction) {}

TaskOwner::Building::~Building() { underConstruction = _outer; }

TaskOwner* TaskOwner::UnderConstruction() { return underConstruction; }

void TaskOwner::EndTasks()
{
	for (TaskScope* scope = _scopes; scope != nullptr; scope = scope->_nextOfOwner)
		scope->Close();
}
