#pragma once

#include "engine/task/Ref.h"

#include <string>

class TaskScope;

/// Whoever tasks belong to, a component for instance: they end with it, and an error in one of them names it.
/// Scopes that are built together with it are its own, wherever they stand among its fields.
class TaskOwner : public Referable
{
public:
	/// For messages: "Lobby/MainPopup: UIMainPopup".
	virtual std::string FaultName() const = 0;

	/// The owner whose constructor is running.
	static TaskOwner* UnderConstruction();
	/// Stands around every `new` of an owner, so that no later scope is taken for a field of it.
	class Building
	{
	public:
		Building();
		~Building();

	private:
		TaskOwner* _outer;
	};

protected:
	TaskOwner();
	~TaskOwner();
	void EndTasks();

	bool _dead = false; // takes no new tasks; only its memory lives on

private:
	friend class TaskScope;
	TaskScope* _scopes = nullptr;
};
