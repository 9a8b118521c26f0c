/// Tells the player something on the screens of the open scene, or asks. Texts are in the player's language already.
#pragma once

#include <functional>
#include <string>

/// A line that goes by itself.
void ShowToast(const std::string& text);
/// One button. `closed` runs however the player closes it.
void ShowMessage(const std::string& title, const std::string& text, std::function<void()> closed = {});
/// Two buttons. What the player chose runs after the message has closed; leaving it counts as a no.
void AskConfirm(const std::string& title, const std::string& text, std::function<void()> yes, std::function<void()> no = {});
/// The same for what cannot be undone: the yes is red.
void AskLoss(const std::string& title, const std::string& text, std::function<void()> yes);
