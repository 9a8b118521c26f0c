/// The popups around the story player: skip confirmation, backlog, glossary and an episode's title card.
#pragma once

#include "game/screens/Screen.h"
#include "game/story/VisualNovelInfo.h"

// Asks whether the story is to be skipped. Either way out goes through Leave, which forgets both
// callbacks before it calls the one it was given.
class UIStorySkipPopup : public FComponent
{
	FIELDS(UIStorySkipPopup, kSpeakerTex, kMainTitleLabel, kSubTitleLabel, kSkipDescLabel)
	OPERATIONS(UIStorySkipPopup, OnClick_Skip)

public:
	/// Exactly one of the two is called.
	void SetData(const VisualNovelInfo& script, std::function<void()> closed, std::function<void()> skipped);
	// The back key and a plain close count as going on with the story.
	void CloseUI() override { Leave(_closeCallback); }

private:
	void OnClick_Skip() { Leave(_skipCallback); }
	void Leave(std::function<void()> callback);

	Picture* kSpeakerTex = nullptr;
	Label* kMainTitleLabel = nullptr;
	Label* kSubTitleLabel = nullptr;
	Label* kSkipDescLabel = nullptr;
	std::function<void()> _closeCallback;
	std::function<void()> _skipCallback;
};

// A row of the backlog. It keeps copies of the voice path and the terms, so its buttons work
// without the talk it was filled from.
class UIStoryLogListSlot : public FSlot
{
	FIELDS(UIStoryLogListSlot, kNameLabel, kTextLabel, kTextureRoot, kTexture, kSoundBtn, kTermButton)
	OPERATIONS(UIStoryLogListSlot, OnClick_Sound, OnClick_Term)

public:
	void UpdateSlot(const VN_Talk& talk, const std::string& speaker);

private:
	void OnClick_Sound();
	void OnClick_Term();

	Label* kNameLabel = nullptr;
	Label* kTextLabel = nullptr;
	Object* kTextureRoot = nullptr;
	Picture* kTexture = nullptr;
	Object* kSoundBtn = nullptr;
	Object* kTermButton = nullptr;
	std::string _soundPath;
	// Empty for a line without terms, whose term button is hidden.
	std::vector<TermParam> _termList;
};

// Lists the talks shown so far. SetData has to come before the rows are drawn, because drawing a
// row reads both the script and the talks.
class UIStoryLogPopup : public FComponent
{
	FIELDS(UIStoryLogPopup, kLogList, kMainTitle, kSubTitle, kEmptyObj)

public:
	/// The talks are the script's.
	void SetData(std::shared_ptr<const VisualNovelInfo> script, std::vector<const VN_Talk*> talks, std::function<void()> closed);
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

private:
	void OnAwake() override;

	FList* kLogList = nullptr;
	Label* kMainTitle = nullptr;
	Label* kSubTitle = nullptr;
	Object* kEmptyObj = nullptr;
	// Owns the talks that _logData points to, so the two are replaced together.
	std::shared_ptr<const VisualNovelInfo> _visualNovelInfo;
	// Borrowed pointers in the order in which the talks were shown, the newest last.
	std::vector<const VN_Talk*> _logData;
	// Emptied when the popup closes, so a second close does not report again.
	std::function<void()> _cancelCallBack;
};

/// Pages through glossary terms.
class UIStoryWordPopup : public FComponent
{
	FIELDS(UIStoryWordPopup, kNameLabel, kDescLabel, kScrollview, kScrollArrSpr, kIndicatorList, kIndicatorOnSpr,
		kIndicatorOffSpr, kLeftBtn, kRightBtn)
	OPERATIONS(UIStoryWordPopup, OnClick_LeftArrow, OnClick_RightArrow)

public:
	/// Without terms it keeps what it had.
	void SetData(std::vector<TermParam> terms, std::function<void()> closed = {});
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

private:
	void OnFrame() override;
	void OnClick_LeftArrow() { TurnPage(-1); }
	void OnClick_RightArrow() { TurnPage(1); }
	// Moves by a signed number of pages and draws the popup anew, even if the page stays the same.
	void TurnPage(int step);

	Label* kNameLabel = nullptr;
	Label* kDescLabel = nullptr;
	ScrollView* kScrollview = nullptr;
	Object* kScrollArrSpr = nullptr;
	Grid* kIndicatorList = nullptr;
	Sprite* kIndicatorOnSpr = nullptr;
	Sprite* kIndicatorOffSpr = nullptr;
	Object* kLeftBtn = nullptr;
	Object* kRightBtn = nullptr;
	std::vector<TermParam> _termList;
	// Grows to the largest number of terms seen and does not shrink; surplus dots are switched
	// off.
	std::vector<Sprite*> _indicatorList;
	// Counts from 0 and goes back to 0 in InitComponent.
	int _nowSelectNum = 0;
	// Whether the text is taller than its view. Renewal sets it, and OnFrame then moves the arrow
	// only if it is true.
	bool _isScroll = false;
	std::function<void()> _callBack;
};

// Shows number and title of an episode. SetData only stores the number; Renewal does the lookup.
class UIStoryOpenPopup : public FComponent
{
	FIELDS(UIStoryOpenPopup, kEpisodeNumLabel, kEpisodeTitleLabel)

public:
	void SetData(int episode) { _episode = episode; }
	void Renewal() override;

private:
	Label* kEpisodeNumLabel = nullptr;
	Label* kEpisodeTitleLabel = nullptr;
	int _episode = 1;
};
