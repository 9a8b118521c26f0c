/*
 * Brings a screen into a used state, records how its active objects look, signals an account
 * change and compares that record with a second one. LostByRedraw runs the whole path: UseAndLook
 * acts through the Player and takes the first Sight, accountChanges is raised, two frames of zero
 * length pass, and Compare turns the differences into Flaws. An empty Sight means that the screen
 * was closed on the way, and no flaws are reported then. No game time passes between the two
 * looks, so a running animation does not pass for damage done by the redraw.
 */
#include "tests/support/game/Redraw.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/widget/Button.h"
#include "engine/widget/Image.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Slider.h"
#include "engine/widget/Toggle.h"
#include "game/characters/events/AniEvent.h"
#include "game/screens/FList.h"
#include "game/state/AccountChanges.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Sight.h"

// The player's hands -------------------------------------------------------------------------------------------------

/// What the tap opens is closed again. False if it has closed the screen.
static bool TapOn(Player& player, FComponent& screen, Object& object)
{
	// Watched through a Ref because the tap may close the screen; the last line tests it before
	// asking whether it is active.
	const Ref<FComponent> shown = &screen;
	// An object out of reach is skipped and counts as a success. Player::Tap would wait for it and
	// end the test by throwing.
	if (!WhyOutOfReach(object).empty())
		return true;
	player.Tap(object);
	player.Settle();
	FManager& manager = FManager::Instance();
	// Hides from the top until this screen is the last active one again. If the screen itself has
	// gone, nothing matches and the loop goes on until no screen is left.
	while (manager.GetLastActiveUI() != shown.Get() && manager.GetLastActiveUI() != nullptr)
	{
		manager.HideUI(false);
		player.Settle();
	}
	return shown && shown->IsActive();
}

/// Of each bar the last tab that is off.
static std::vector<Ref<Object>> TabsToChoose(const FComponent& screen)
{
	std::vector<Ref<Object>> tabs;
	for (const Toggle* toggle : screen.Owner().FindAllInTree<Toggle>())
	{
		if (toggle->Value())
			continue;
		// Siblings follow one another in the search, so a later tab replaces the one before it.
		// With A on, B off and C off under one parent, B is added, then dropped for C.
		if (!tabs.empty() && tabs.back()->Parent() == toggle->Owner().Parent())
			tabs.pop_back();
		tabs.emplace_back(toggle->Owner());
	}
	return tabs;
}

// Gives Refs instead of pointers, since tapping one button can remove another; Use tests each
// before its tap.
static std::vector<Ref<Object>> PlusButtons(const FComponent& screen)
{
	std::vector<Ref<Object>> buttons;
	for (const Button* button : screen.Owner().FindAllInTree<Button>())
		if (button->IsEnabled() && button->Owner().Name().find("Plus") != std::string::npos)
			buttons.emplace_back(button->Owner());
	return buttons;
}

static void ScrollToMiddle(const FComponent& screen)
{
	for (ScrollView* view : screen.Owner().FindAllInTree<ScrollView>())
	{
		if (!view->CanMoveHorizontally() && !view->CanMoveVertically())
			continue;
		// The spring and the momentum are stopped first, or they would carry the panel away from
		// the place set below.
		SpringPanel::Stop(view->GetPanel());
		view->StopMomentum();
		view->SetDragAmount(view->CanMoveHorizontally() ? 0.5f : 0, view->CanMoveVertically() ? 0.5f : 0);
		view->RestrictWithinBounds(true);
	}
}

// Tabs go first: lists, fields, sliders and plus buttons are looked up afterwards and so belong to
// the tabs just chosen. It stops at the first tap that closes the screen, as nothing on it may be
// touched after that.
static bool Use(Player& player, FComponent& screen)
{
	for (const Ref<Object>& tab : TabsToChoose(screen))
		if (tab && !TapOn(player, screen, *tab))
			return false;
	ScrollToMiddle(screen);
	player.Wait(0.5f); // a panel that a tab has closed is still leaving
	// Of 9 items this takes index 4. An empty list asks for index 0, and a null row is passed
	// over.
	for (FList* list : screen.Owner().FindAllInTree<FList>())
		if (Object* row = list->FindRow(list->TotalItemCount() / 2); row != nullptr && !TapOn(player, screen, *row))
			return false;
	// Set directly instead of through Player::Type, so that fields out of reach are filled too.
	for (InputField* field : screen.Owner().FindAllInTree<InputField>())
		field->SetValue("7");
	for (Slider* slider : screen.Owner().FindAllInTree<Slider>())
		if (dynamic_cast<ScrollBar*>(slider) == nullptr && !TapOn(player, screen, slider->Owner()))
			return false;
	for (const Ref<Object>& plus : PlusButtons(screen))
		if (plus && !TapOn(player, screen, *plus))
			return false;
	// Once more, because the taps since the first time may have moved the views.
	ScrollToMiddle(screen);
	constexpr float kReaction = 1; // seconds in which what was chosen shows itself
	player.Wait(kReaction);
	return screen.IsActive();
}

// What he sees -------------------------------------------------------------------------------------------------------

/// A time left may have gone on since the screen was drawn: from "2 d 0 h" to "1 d 23 h".
static std::string WithoutNumbers(std::string text)
{
	// Both "2 d 0 h" and "1 d 23 h" become " d  h". In return, a label in which only digits change
	// counts as unchanged.
	std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
	return text;
}

static std::string StateOf(const Component& component)
{
	// Rounds to whole percents, so 0.504 and 0.496 both give "50%" and tiny differences do not
	// count.
	const auto moment = [](float share) { return std::to_string(std::lround(share * 100)) + "%"; };
	if (const auto* label = dynamic_cast<const Label*>(&component))
		return "reads " + WithoutNumbers(label->PlainText());
	if (const auto* sprite = dynamic_cast<const Sprite*>(&component))
		return "shows " + sprite->SpriteName();
	if (const auto* field = dynamic_cast<const InputField*>(&component))
		return "holds " + field->Value();
	if (const auto* button = dynamic_cast<const Button*>(&component))
		return button->IsEnabled() ? "can be pressed" : "cannot be pressed";
	if (const auto* toggle = dynamic_cast<const Toggle*>(&component))
		return toggle->Value() ? "is on" : "is off";
	if (const auto* bar = dynamic_cast<const ProgressBar*>(&component))
		return "stands at " + moment(bar->Value());
	if (const auto* clips = dynamic_cast<const ClipPlayer*>(&component))
		return clips->IsPlaying() ? "plays " + moment(clips->NormalizedTime()) : "rests";
	// Tweens of other styles fall through to the empty result, which Look leaves out.
	if (const auto* tween = dynamic_cast<const Tween*>(&component); tween != nullptr && tween->style == eTweenStyle::Once)
		return tween->IsPlaying() ? "moves " + moment(tween->Factor()) : "rests";
	if (const auto* figure = dynamic_cast<const AniEvent*>(&component))
		return "plays " + std::string(EnumName(figure->curAniType())) + " " + moment(figure->normalizedTime());
	return {};
}

static Sight Look(const FComponent& screen)
{
	Sight sight;
	std::map<std::string, int> namesakes;
	screen.Owner().Visit([&](const Object& object) {
		if (!object.IsActive())
			return false;
		const std::string path = object.Path();
		// Equal paths are numbered in the order of the visit, so two rows of one name end in "#1"
		// and "#2" and do not overwrite each other.
		std::string& state = sight[path + "#" + std::to_string(++namesakes[path])];
		const Vec3 place = object.LocalPosition();
		state = Format("at {0} {1}", std::lround(place.x), std::lround(place.y));
		for (const auto& component : object.Components())
			if (const std::string its = StateOf(*component); !its.empty())
				state += ", " + its;
		return true;
	});
	return sight;
}

/// So short that nothing moves by itself. What is laid out in one frame stands right in the next.
static void PassAMoment(World& world)
{
	for (int frame = 0; frame < 2; ++frame)
		world.Step(0);
}

Sight UseAndLook(Player& player, FComponent& screen)
{
	if (!Use(player, screen))
		return {};
	// The same two frames come before the second look, so both see a finished layout.
	PassAMoment(player.GetWorld());
	return Look(screen);
}

Flaws LostByRedraw(Player& player, FComponent& screen)
{
	const Sight before = UseAndLook(player, screen);
	if (before.empty())
		return {};
	// No account data is altered. The raised counter alone tells the open screens to redraw, which
	// they do within the frames that follow.
	++accountChanges;
	PassAMoment(player.GetWorld());
	return Compare(before, Look(screen));
}

// The first pass reports what is gone or different, the second only paths that are new, so no path
// is named twice.
Flaws Compare(const Sight& before, const Sight& after)
{
	Flaws flaws;
	for (const auto& [path, state] : before)
		if (const auto now = after.find(path); now == after.end())
			flaws.push_back(path + " is gone after a redraw.");
		else if (now->second != state)
			flaws.push_back(path + " was changed by a redraw: " + state + " -> " + now->second);
	for (const auto& [path, state] : after)
		if (!before.contains(path))
			flaws.push_back(path + " has appeared by a redraw: " + state);
	return flaws;
}
