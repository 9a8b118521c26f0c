/// The story player: runs a script's commands one after another, by hand, automatically or fast, with its choices, its
/// backlog and the way to skip it. ScenarioMgr opens it.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Grid.h"
#include "game/screens/FSlot.h"
#include "game/screens/FTab.h"
#include "game/story/StoryStage.h"
#include "game/story/VisualNovelInfo.h"

/// One option of a choice.
class UIStoryListSlot : public FSlot
{
	FIELDS(UIStoryListSlot, kTextLabel, kAutoGauge)
	OPERATIONS(UIStoryListSlot, OnClick_Slot)

public:
	using OnClickSlotCallBack = std::function<void(UIStoryListSlot&)>;
	void UpdateSlot(int index, const std::string& text, OnClickSlotCallBack callback);
	int Index() const { return _index; }
	/// How soon automatic play takes this option, from 0 to 1. None if it will not.
	void ShowAutoWait(std::optional<float> share);

private:
	void OnClick_Slot() { _callback(*this); }

	Label* kTextLabel = nullptr;
	ImageWidget* kAutoGauge = nullptr;
	int _index = 0;
	OnClickSlotCallBack _callback;
};

class UIStoryPopup : public StoryStage
{
	FIELDS(UIStoryPopup, kAutoToggle, kSpeedToggle, kSelectButtonList, kFSlots, kTopUIAnimation, kSkipLabel)
	OPERATIONS(UIStoryPopup, OnClick_IDSkip, OnClick_Skip, OnClick_Close, OnClick_Log, OnClick_Term)

public:
	void SetStoryData(std::shared_ptr<const VisualNovelInfo> script) { _nextScript = std::move(script); }
	/// Ends the story, once, and hands over to ScenarioMgr.
	void ScenarioEnd();
	const std::vector<const VN_Talk*>& Backlog() const { return _logList; }
	/// Null before the first command.
	const VisualNovelContents* CurrentCommand() const { return _currentPlayContent; }

	Task WaitShowCheck() override;
	void InitComponent() override;
	void CloseUI() override;

	bool SpeedMode() const override { return IsAuto() && kSpeedToggle->State() == FToggle::ON; }
	void SetTalkData(const VN_Talk& talk, const StoryDone& done) override;
	void StopTalkUnit(const StoryDone& done) override;
	void StartSelectTalk(const VN_SelectTalk& choice, const StoryDone& done) override;
	void StopSelectTalk(const VN_SelectTalk& choice, const StoryDone& done) override;
	void SetStoryStateData(const VN_Set& set, const StoryDone& done) override;
	void StopSetStoryState(const VN_Set& set, const StoryDone& done) override;

protected:
	void OnAwake() override;
	void OnFrame() override;
	void OnDeactivated() override;

private:
	bool IsAuto() const { return kAutoToggle->State() == FToggle::ON; }
	bool OnCallbackToggleButton(int index, SelectEvent cause);
	bool OnCallbackSpeedToggleBtn(int index, SelectEvent cause);
	void OnClick_IDSkip();
	void OnClick_Skip();
	void OnClick_Close() { OnClick_Skip(); }
	void OnClick_Log();
	void OnClick_Term();
	bool MayBeSkipped() const;
	/// Pauses, and gives the function that resumes.
	std::function<void()> Cover();
	void CancelTasks();

	Task RunVisualNovel();
	Task PlayCommand(const VisualNovelContents& command);
	Task WaitForPlayer(float autoSeconds);
	/// False when the story has nowhere to go on.
	bool LeaveFinishedBranch();
	void AddToBacklog(const VN_Talk& talk);
	Task SelectTalkAsnyc(const VN_SelectTalk& choice, StoryDone done);
	Task AnimateTopBar(bool opens, StoryDone done);

	FToggle* kAutoToggle = nullptr;
	FToggle* kSpeedToggle = nullptr;
	Grid* kSelectButtonList = nullptr;
	std::vector<UIStoryListSlot*> kFSlots;
	ClipPlayer* kTopUIAnimation = nullptr;
	Label* kSkipLabel = nullptr;

	std::shared_ptr<const VisualNovelInfo> _nextScript; // the stage may still point into the old one
	std::shared_ptr<const VisualNovelInfo> _visualNovelInfo;
	const VisualNovelContents* _currentPlayContent = nullptr;
	int _nowIndex = 0;
	bool _skipNext = false;   // the player wants to go on
	bool _blockClick = false; // a choice is open
	bool _isLineRead = false; // the player has gone on from it, and no other has come yet
	bool _bPopupClose = false;
	double _lastInputTime = 0;
	std::vector<const VN_Talk*> _logList;
	std::vector<TermParam> _textTerm;

	std::optional<std::size_t> _selectIdx; // empty for a choice without a usable option
	bool _isSelectButton = false;
	bool _isCountID = false; // a branch is running
	int _selectFinishID = 0;
	int _selectLastID = 0;

	TaskSlot _storyToken;
	TaskSlot _selectTalkToken;
	TaskSlot _waitToken;
};
