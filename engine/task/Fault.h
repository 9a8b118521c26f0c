#pragma once

#include <exception>
#include <string_view>

class TaskOwner;

/// Logs an error that left a hook or a task, with whom to blame: "Lobby/MainPopup: UIMainPopup: OnFrame failed: ...".
/// Whatever it was, the frame goes on.
void LogFault(std::string_view what, const TaskOwner* owner, const std::exception_ptr& error);
