/// Base of every screen: a page that fills the screen, or a window over what is there.
///
/// The screen manager makes a screen when it is first shown, and keeps it until the scene ends. Each time it is shown, these
/// steps run in this order; a screen replaces those that it needs:
///
///     InitData          forget what the last showing left
///     (the opener's function runs here: it calls the screen's SetData)
///     WaitShowCheck     wait for what must be there first, such as a server's answer
///     InitComponent     the widgets are active now: start timers, set up lists
///     Renewal           write what there is to see; also called whenever the account has changed
///     OnOpenAniEnd      it stands still and can be used
///
/// A server may change the account at any moment, so Renewal leaves alone what the player is doing: what he types, has chosen
/// or scrolled to. Refresh does that for lists.
///
/// docs/screens.md shows how to write one.
#pragma once

#include "engine/widget/Label.h"
#include "schema/ScreenNameEnums.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ClipPlayer;
class FList;
class FManager;
class Panel;
class TopBar;
class UIBackHomeUnit;

enum class eUIType
{
	Panel, // a page: while it is shown, nothing below it is
	Popup, // a window
};
ENUM_NAMES(eUIType, Panel, Popup)

enum class eTopGoodsType
{
	None,
	Table, // a bar with what the table lists for this screen
};
ENUM_NAMES(eTopGoodsType, None, Table)

class FComponent : public Component
{
public:
	FIELDS(FComponent, UIType, kIgnoreTimeScale, kIgnoreShowAnimBlock, kOpenSoundID, kCloseSoundID, kOpenAnimIndex,
		kCloseAnimIndex, kHideHomeUnit, kHideInfoBtn, kHideTitle, kHideHomeBtn, kStrName, kTopGoodsType, kTitleLabel)
	OPERATIONS(FComponent, OnClick_CloseBtn)

	FComponent();
	~FComponent() override;

	// What the template says -----------------------------------------------------------------------------------------------

	eUIType UIType = eUIType::Popup;
	bool kIgnoreTimeScale = false;     // opens and closes while the game stands still
	bool kIgnoreShowAnimBlock = false; // opening and closing keeps nobody waiting
	int kOpenSoundID = -1;
	int kCloseSoundID = -1;
	int kOpenAnimIndex = 0; // among the clips of its player
	int kCloseAnimIndex = 1;
	bool kHideHomeUnit = false; // no bar with its title and the way back
	bool kHideInfoBtn = false;
	bool kHideTitle = false;
	bool kHideHomeBtn = false;
	std::string kStrName; // key of the title in that bar
	eTopGoodsType kTopGoodsType = eTopGoodsType::None;
	Optional<Label> kTitleLabel; // of the window, where it has one

	/// By its class: UIShopPopup is eScreen::ShopPopup.
	eScreen Screen() const;

	// Steps of a screen's life ---------------------------------------------------------------------------------------------

	virtual void InitData() {}
	virtual Task WaitShowCheck();
	virtual void InitComponent() {}
	virtual void Renewal() {}
	virtual void OnOpenAniEnd() {}
	/// A page above it has closed: it is seen again as it was.
	virtual void ReEnable();
	/// Whether it is playing what an answer has brought, such as a level that counts up. Until that ends, only its currencies are
	/// redrawn.
	virtual bool IsRevealing() const { return false; }
	/// Whether the back key closes it.
	virtual bool IsBackButton() { return true; }
	/// For its close button, the back key and the bar's way back alike.
	virtual void CloseUI();
	void OnClick_CloseBtn() { CloseUI(); }

	// Clips ----------------------------------------------------------------------------------------------------------------

	/// Opens or closes before the player's eyes, or shows the end of that at once.
	virtual Task ShowAnimation(bool isOpen, bool isPlayAnim);
	void PlayAnimtion(std::string_view animName, bool ignoreTimeScale = false);
	bool IsPlayAnimtion() const;
	bool IsPlayAnimtion(std::string_view animName) const;
	const std::vector<std::string>& AniNameList() const { return _aniNameList; }

	// Depth: the panels of one screen get numbers in a row, and the next screen starts above them ----------------------------

	void SetPanelDepth(int depth);
	int GetRootPanelDepth() const { return _firstDepth; }
	int GetPanelDepth() const { return _lastDepth; }
	/// After a panel was given a depth of its own.
	void RefeshLastDepth();

	/// None where the template asks for no such bar.
	TopBar* TopBarUnit() const { return _topBarUnit; }

	// For the manager ------------------------------------------------------------------------------------------------------

	/// Once, while it is still switched off.
	void CreateUI();
	/// Renewal, and the currencies in the top bar.
	void Redraw();
	/// Redraws it in this frame, or when it is seen again.
	void MarkStale();
	/// Whether the account has changed since it was drawn. Not while it is being filled.
	bool IsStale() const;
	/// Nothing may be drawn between InitData and InitComponent.
	void BeginFilling() { _drawnChange.reset(), _isFromStart = true; }

protected:
	/// Once, when it is made: connect lists and tabs here.
	virtual void OnAwake() {}
	FManager& Manager() const;
	/// For a choice of the player's that shows other data, such as another tab: lists begin at their start.
	void RenewalFromStart();
	/// Whether Renewal runs for such a choice, or to open the screen. Otherwise all stays where the player has left it.
	bool IsFromStart() const { return _isFromStart; }
	/// For Renewal: the list is filled anew, from its start or where it stands.
	void Refresh(FList& list) const;
	void SetAnimationLastKey(std::string_view animName);

	ClipPlayer* UIAni = nullptr;
	int _minDepth = 0; // SetPanelDepth never goes below it

private:
	std::string_view ClipAt(int index) const;
	void CreateBars();

	std::vector<std::string> _aniNameList;
	std::vector<Panel*> _panelList; // from the lowest to the highest
	UIBackHomeUnit* _backHomeUnit = nullptr;
	TopBar* _topBarUnit = nullptr;
	int _firstDepth = 0;
	int _lastDepth = 0;
	bool _isFromStart = true;
	std::optional<uint64_t> _drawnChange; // the value of accountChanges that it shows
};
