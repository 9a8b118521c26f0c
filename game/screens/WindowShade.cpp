/*
 * Decides whether a tap on the shade counts as the back key. OnFrame counts how long the window
 * has been on top and still, OnPress judges by that count when the finger goes down, and OnClick
 * checks the window again before it hands over to FManager.
 */
#include "game/screens/WindowShade.h"

#include "engine/device/Input.h"
#include "engine/widget/InputField.h"
#include "game/screens/BackKey.h"
#include "game/screens/FManager.h"
#include "game/state/GameInfo.h"

#include <algorithm>

/// The second tap on the button that has opened the window, or on the one above it, must not close this one.
static constexpr float kSecondTap = 0.35f;

static bool HasTypedText(const FComponent& screen)
{
	return std::ranges::any_of(screen.Owner().FindAllInTree<InputField>(),
		[](const InputField* field) { return field->IsActive() && !field->Value().empty(); });
}

const FComponent* WindowShade::ReadyWindow() const
{
	const FManager* manager = FManager::Find();
	const FComponent* window = Owner().FindAbove<FComponent>();
	const bool isReady = manager && window && manager->GetLastActiveUI() == window && !window->IsPlayAnimtion();
	return isReady && !IsBackKeyLocked() ? window : nullptr;
}

// A single frame in which the window is not ready starts the count from zero.
void WindowShade::OnFrame() { _readySeconds = ReadyWindow() ? _readySeconds + GetWorld().RealFrameTime() : 0; }

void WindowShade::OnPress(const UITouch& /*touch*/, bool isDown)
{
	// Judged at the press alone: down at 0.2 seconds and up at 0.5 does not close the window.
	if (isDown)
		_isMeant = _readySeconds >= kSecondTap && !GetWorld().Get<Input>().WantsText();
}

void WindowShade::OnClick(const UITouch& touch)
{
	const FComponent* window = ReadyWindow();
	if (window && _isMeant && touch.IsMainButton() && closes && closeBtn && closeBtn->IsActive() && !HasTypedText(*window) &&
		!IsTutorialStep())
		FManager::Instance().OnEscape();
}
