#pragma once

#include <exception>
#include <string_view>

class Component;

/// Logs an error that left a hook or a task, with the path of the object to blame: "Lobby/MainPopup: UIMainPopup.OnFrame
/// failed: ...". Whatever it was, the frame goes on.
void LogFault(std::string_view what, const Component* component, const std::exception_ptr& error);
