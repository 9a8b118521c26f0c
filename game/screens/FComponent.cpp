/*
 * Runs what screens have in common: their panels' depths, the bars, the opening and closing clips,
 * and the redraw when the account changes. CreateUI has to come first, since it gathers the panels
 * and clip names that the rest relies on, and it ends with the subclass's OnAwake. Redraw calls
 * the subclass's Renewal and notes in _drawnChange which state of accountChanges is on screen;
 * IsStale compares the two. Closing goes through the manager, also from the back button.
 */
#include "game/screens/FComponent.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Panel.h"
#include "game/base/UISounds.h"
#include "game/screens/Bars.h"
#include "game/screens/FList.h"
#include "game/screens/FManager.h"
#include "game/screens/UIAssets.h"
#include "game/state/AccountChanges.h"

#include <algorithm>

FComponent::FComponent() = default;

FComponent::~FComponent() = default;

void FComponent::CreateUI()
{
	_panelList = Owner().FindAllInTree<Panel>(true);
	// SetPanelDepth numbers the panels in this order, so it keeps the layering of the template. A
	// stable sort leaves panels of equal depth in the order in which they were found.
	std::stable_sort(
		_panelList.begin(), _panelList.end(), [](const Panel* a, const Panel* b) { return a->Depth() < b->Depth(); });
	UIAni = Owner().Find<ClipPlayer>();
	if (UIAni)
		_aniNameList = UIAni->ClipNames();
	// Comes after the panels are gathered, so the bars' panels are not in _panelList and get their
	// depths separately.
	CreateBars();
	OnAwake();
}

/// Stands in for one whose template is damaged, so that the screen can still be used.
class MissingTopBar : public TopBar
{
public:
	void UpdateSlot(FComponent& /*screen*/, int /*depth*/) override {}
	void RefreshUI() override {}
	void PlayAnimation(bool /*isOpen*/) override {}
	void ChangeTab(int /*main*/, int /*sub*/) override {}
	void SetAlpha(float /*alpha*/) override {}
};

void FComponent::CreateBars()
{
	const auto create = [this](const char* name) {
		return CreateUIObject(std::string("UI/Prefab/Unit/") + name, eResourceLoadType::Lobby, Owner());
	};
	if (!kHideHomeUnit && !_backHomeUnit)
		if (Object* bar = create("BackHomeUnit"); bar && (_backHomeUnit = bar->Find<UIBackHomeUnit>()))
		{
			_backHomeUnit->SetOnCloseCallback([this] { CloseUI(); });
			_backHomeUnit->SetActive(true);
		}
	if (kTopGoodsType != eTopGoodsType::Table || _topBarUnit)
		return;
	if (Object* bar = create("TopBarUnit"))
		_topBarUnit = bar->Find<TopBar>();
	// From here on a screen that asks for the table's bar has a _topBarUnit, even when the
	// template is missing or holds no TopBar.
	if (!_topBarUnit)
		_topBarUnit = &Owner().AddChild("MissingTopBar").Add<MissingTopBar>();
}

eScreen FComponent::Screen() const
{
	const std::string& name = Class().Name();
	// The class name decides: "UILobby" looks for the value "Lobby". Renaming a screen class
	// breaks this link.
	return name.starts_with("UI") ? EnumFromName<eScreen>(name.substr(2)) : eScreen::None;
}

FManager& FComponent::Manager() const
{
	FManager* manager = Owner().FindAbove<FManager>();
	return manager ? *manager : FManager::Instance();
}

Task FComponent::WaitShowCheck() { co_return; }

void FComponent::CloseUI() { Manager().HideUI(*this); }

void FComponent::Redraw()
{
	if (_topBarUnit)
		_topBarUnit->RefreshUI();
	// The first draw goes through even during a reveal. Later ones are put off, and _drawnChange
	// keeps its old value, so a stale screen stays stale and can be drawn afterwards.
	if (_drawnChange && IsRevealing())
		return;
	_drawnChange = accountChanges; // also if Renewal throws
	Renewal();
	_isFromStart = false;
	_drawnChange = accountChanges; // what Renewal has changed is drawn, or it would run in every frame
}

void FComponent::RenewalFromStart()
{
	// Holds just for this one Renewal, in which Refresh then redraws lists from their start
	// instead of keeping their place. _drawnChange is not touched.
	_isFromStart = true;
	Renewal();
	_isFromStart = false;
}

void FComponent::Refresh(FList& list) const { _isFromStart ? list.RefreshAllItem() : list.RefreshNotMoveAllItem(); }

void FComponent::MarkStale()
{
	// A screen that was never drawn has no value here and keeps none, so IsStale stays false until
	// its first Redraw.
	if (_drawnChange)
		_drawnChange = kNoChange;
}

bool FComponent::IsStale() const { return _drawnChange && *_drawnChange != accountChanges; }

// Depth --------------------------------------------------------------------------------------------------------------

void FComponent::SetPanelDepth(int depth)
{
	_firstDepth = _lastDepth = depth = std::max(depth, _minDepth);
	// Gives out consecutive depths and leaves _lastDepth at the last one given. From 10, three
	// panels get 10, 11 and 12, the back bar 13 and the top bar 14; _firstDepth stays 10.
	const auto next = [&] { return _lastDepth = depth++; };
	for (Panel* panel : _panelList)
		panel->SetDepth(next());
	if (_backHomeUnit)
		_backHomeUnit->UpdateSlot(next(), kStrName, !kHideTitle, !kHideHomeBtn, !kHideInfoBtn);
	if (_topBarUnit)
		_topBarUnit->UpdateSlot(*this, next());
}

void FComponent::RefeshLastDepth()
{
	// The front panel restarts the maximum, so _lastDepth can also shrink. Depths of 10, 15 and 12
	// give 15; without panels the old value stays.
	for (const Panel* panel : _panelList)
		_lastDepth = std::max(panel == _panelList.front() ? panel->Depth() : _lastDepth, panel->Depth());
}

// Clips --------------------------------------------------------------------------------------------------------------

std::string_view FComponent::ClipAt(int index) const
{
	// An empty result means that there is no such clip. Otherwise the view points into
	// _aniNameList, which must not change while somebody uses it.
	const auto place = static_cast<size_t>(index);
	return index >= 0 && place < _aniNameList.size() ? std::string_view(_aniNameList[place]) : std::string_view();
}

Task FComponent::ShowAnimation(bool isOpen, bool isPlayAnim)
{
	// Stands before the early returns, so the top bar moves even if the screen has no clip or
	// skips it.
	if (_topBarUnit)
		_topBarUnit->PlayAnimation(isOpen);
	const std::string_view clip = ClipAt(isOpen ? kOpenAnimIndex : kCloseAnimIndex);
	if (clip.empty())
		co_return;
	if (!isPlayAnim)
	{
		SetAnimationLastKey(clip);
		co_return;
	}
	UISounds::Instance().PlayUISnd(isOpen ? kOpenSoundID : kCloseSoundID);
	// Puts the parts where the closing clip leaves them, so that the opening starts from there and
	// not from wherever they last stood.
	if (isOpen && !ClipAt(kCloseAnimIndex).empty())
		SetAnimationLastKey(ClipAt(kCloseAnimIndex));
	PlayAnimtion(clip, kIgnoreTimeScale);
	// UIAni cannot be null here, since a clip name was found and those come from it. The wait also
	// ends when another clip takes over, because it asks for this clip by name.
	co_await Until([this, clip] {
		// Once the game stands still it would never have opened, and the player would wait with it.
		UIAni->ignoresTimeScale |= GetWorld().TimeScale() <= 0;
		return !IsPlayAnimtion(clip);
	});
}

/// A clip that a quick player cuts short has still brought its parts to their places.
void FComponent::PlayAnimtion(std::string_view animName, bool ignoreTimeScale)
{
	// The same clip is not pushed to its end when it is asked for again while running.
	if (IsPlayAnimtion() && !IsPlayAnimtion(animName))
		UIAni->SetNormalizedTime(1);
	if (UIAni && UIAni->Play(animName))
		UIAni->ignoresTimeScale = ignoreTimeScale;
}

bool FComponent::IsPlayAnimtion() const { return UIAni && UIAni->IsPlaying(); }

bool FComponent::IsPlayAnimtion(std::string_view animName) const { return UIAni && UIAni->IsPlaying(animName); }

void FComponent::SetAnimationLastKey(std::string_view animName)
{
	if (UIAni && UIAni->Play(animName))
		UIAni->SetNormalizedTime(1);
}

void FComponent::ReEnable()
{
	// Restores the opened pose without playing the clip or its sound.
	if (!ClipAt(kOpenAnimIndex).empty())
		SetAnimationLastKey(ClipAt(kOpenAnimIndex));
}
