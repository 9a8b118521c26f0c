/*
 * Plays a story script as a coroutine, one command after another, and lets taps, toggles and
 * choices steer it. WaitShowCheck clears what the last story left and loads the stage;
 * InitComponent then starts the runner. The runner starts a command, stops it and, where the
 * script asks for it, waits for the player. Taps reach it through _skipNext, choices through
 * _nowIndex, which moves into the chosen branch and later to the common part. A popup on top holds
 * it between commands. Its end, a skip and a fault meet in ScenarioEnd, which hands over to
 * ScenarioMgr once.
 */
#include "game/ui/story/UIStoryPopup.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/device/Input.h"
#include "engine/task/Fault.h"
#include "game/base/FSaveData.h"
#include "game/characters/model/StoryUnit.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/story/StoryPopups.h"

static constexpr float kAutoTime = 2;       // seconds for which automatic play shows a line or a choice
static constexpr float kInputDelay = 0.2f;  // so that a double tap does not swallow a line
static constexpr float kChoiceDelay = 0.4f; // so that a tap too many on the last line does not choose an option
static constexpr const char* kTopOpen = "StoryPopupTROpen";
static constexpr const char* kTopClose = "StoryPopupTRClose";

void UIStoryListSlot::UpdateSlot(int index, const std::string& text, OnClickSlotCallBack callback)
{
	_index = index;
	_callback = std::move(callback);
	kTextLabel->SetText(text);
	// Rows are used again, so a gauge from an earlier choice is hidden.
	ShowAutoWait({});
	SetActive(true);
}

void UIStoryListSlot::ShowAutoWait(std::optional<float> share)
{
	::SetActive(kAutoGauge, share.has_value());
	kAutoGauge->SetFillAmount(share.value_or(0));
}

// Life ------------------------------------------------------------------------------------------------------------------

void UIStoryPopup::OnAwake()
{
	kAutoToggle->EventCallBack = [this](int index, SelectEvent cause) { return OnCallbackToggleButton(index, cause); };
	kSpeedToggle->EventCallBack = [this](int index, SelectEvent cause) { return OnCallbackSpeedToggleBtn(index, cause); };
}

Task UIStoryPopup::WaitShowCheck()
{
	// The tasks stop before the stage is cleared, as they work on the old script. The backlog
	// points into that script too and is emptied before the script is let go.
	CancelTasks();
	EndStage(true);
	// Until InitComponent clears this, ScenarioEnd does nothing, so the story cannot be ended
	// while its stage is still loading.
	_bPopupClose = true;
	_currentPlayContent = nullptr;
	_logList.clear();
	_textTerm.clear();
	_visualNovelInfo = _nextScript;
	if (!_visualNovelInfo)
		throw std::logic_error("The story screen needs a script: start it through ScenarioMgr.");
	co_await LoadStage(*_visualNovelInfo);
}

void UIStoryPopup::InitComponent()
{
	const bool isRun = GameInfo::Instance().AutoBattleData.RunAutoBattle; // which waits for no tap
	const bool isAuto = FSaveData::Instance().GetValueToBoolean(eSAVETYPE::TEXT_AUTO, false);
	// Fast play builds on the player's own automatic setting. In an automatic battle the lines
	// advance by themselves, but at the normal pace.
	const bool isFast = !isRun && isAuto && FSaveData::Instance().GetValueToBoolean(eSAVETYPE::TEXT_SPEED, false);
	// Automatic comes before speed: the callback of the automatic toggle switches speed off, which
	// would undo the saved setting in the other order.
	kAutoToggle->SetToggle(isRun || isAuto ? FToggle::ON : FToggle::OFF);
	kSpeedToggle->SetToggle(isFast ? FToggle::ON : FToggle::OFF);
	kSkipLabel->SetText(Text(!_visualNovelInfo->IsBrief ? "Story_Skip" // which asks first
			: _visualNovelInfo->LeadsToBattle           ? "Story_ToBattle"
														: "UI_Close"));
	_bPopupClose = _blockClick = _isLineRead = _isCountID = _isSelectButton = false;
	SetActive(kSelectButtonList, false);
	kTopUIAnimation->Show(kTopClose, 1);
	BeginStage();
	_storyToken.Start(RunVisualNovel());
}

void UIStoryPopup::OnFrame()
{
	// Once the story has ended this call returns at once, because ScenarioEnd remembers that it
	// ran.
	if (!_storyToken.IsRunning()) // it was hidden in the middle of its story, which cannot be taken up again
		ScenarioEnd();
	else if (_isDisplayOther && Manager().GetLastActiveUI() == this && !CommonUIManager::Instance().IsBlocked())
		SetOtherPopupActive(false); // the popup could not open, or somebody else has hidden it
	else if (GetWorld().Get<Input>().WentDown(eKey::Space) && !_isDisplayOther)
		OnClick_IDSkip();
}

void UIStoryPopup::CancelTasks()
{
	_storyToken.Cancel();
	_selectTalkToken.Cancel();
	_waitToken.Cancel();
}

void UIStoryPopup::OnDeactivated()
{
	CancelTasks();
	StoryStage::OnDeactivated();
}

void UIStoryPopup::ScenarioEnd()
{
	// Several paths lead here, such as the runner's end, a skip and a closing command. The first
	// one does the work and the others leave.
	if (std::exchange(_bPopupClose, true))
		return;
	CancelTasks();
	SetActive(kSelectButtonList, false);
	kTopUIAnimation->Stop();
	kTopUIAnimation->Show(kTopClose, 1);
	EndStage(VisualNovelUIManager::Instance() == nullptr);
	ScenarioMgr::Instance().OnPopupEnd();
}

// The runner ------------------------------------------------------------------------------------------------------------

Task UIStoryPopup::RunVisualNovel()
{
	// A reference of its own keeps the commands alive while the runner is suspended, even if the
	// member is given another script.
	const std::shared_ptr<const VisualNovelInfo> script = _visualNovelInfo;
	try
	{
		for (_nowIndex = 0; _nowIndex < std::ssize(script->Data); ++_nowIndex)
		{
			_currentPlayContent = script->Data[static_cast<std::size_t>(_nowIndex)].get();
			co_await PlayCommand(*_currentPlayContent);
			// Asked after the command has run, because a branch ends with its last command and not
			// before it.
			if (!LeaveFinishedBranch())
				break;
			// Without a pause here, commands that finish at once would run on within a single
			// frame.
			if (SpeedMode())
				co_await Seconds(GameInfo::Instance().GameConfig.VisualAutoSpeed);
			else
				co_await NextFrame();
			while (_isDisplayOther) // commands without a duration would run on behind the popup
				co_await NextFrame();
		}
	}
	catch (...)
	{
		// A fault in a command is logged and the story then ends in the usual way, so the player
		// is not left on a dead screen.
		LogFault("The story", this, std::current_exception());
	}
	ScenarioEnd();
}

/// Whoever wakes up elsewhere must not see how the place is changed.
static bool HappensBehindLids(eVN_ActionType type)
{
	return type == eVN_ActionType::CLOSE || type == eVN_ActionType::BG_LOAD || type == eVN_ActionType::CHAR_SET;
}

// Runs one command to its end. StopAction follows both a natural end and a cut, so the stage
// reaches the command's final state in either case. In fast play the start is followed by the stop
// without waiting between them.
Task UIStoryPopup::PlayCommand(const VisualNovelContents& command)
{
	// Shared, because a command may report long after it was cut short.
	const auto hasRun = std::make_shared<bool>();
	const auto hasStopped = std::make_shared<bool>();
	// Read once for the whole command, so a change of speed in the middle does not alter its
	// course; the speed toggle sets _skipNext to cut it short.
	const bool isFast = SpeedMode();
	_skipNext = false;
	if (!HappensBehindLids(command.ActionType))
		Background().OpenEyes();
	const bool takesTime = command.Time > 0 || command.ActionType == eVN_ActionType::GROUP_START;
	// The exchange is reached only by a command that takes time, so quick commands leave the line
	// standing.
	if (takesTime && std::exchange(_isLineRead, false)) // else it would stand over whoever comes next
		kTalkUnit->ResetTalkData();
	command.StartAction(*this, ReportOnce([hasRun] { *hasRun = true; }));
	while (!isFast && !*hasRun && !_skipNext)
		co_await NextFrame();
	command.StopAction(*this, ReportOnce([hasStopped] { *hasStopped = true; }));
	while (!*hasStopped)
		co_await NextFrame();
	// The wait comes after the stop, when the line stands in full. Fast play passes it by.
	if (!isFast && command.Next == static_cast<int>(eSkip::TOUCH))
	{
		co_await WaitForPlayer(kAutoTime + command.Time);
		_isLineRead = command.ActionType == eVN_ActionType::CHAR_TALK;
	}
}

Task UIStoryPopup::WaitForPlayer(float autoSeconds)
{
	co_await NextFrame();
	_skipNext = false; // such a tap was made before the whole line could be seen: at a low frame rate it still meant the typing
	// Automatic play goes on after the given time: a command with Time 3 stays for 5 seconds more.
	// A tap or fast play ends the wait sooner, but not before 0.2 seconds, and a tap made earlier
	// is kept until then.
	for (float elapsed = 0; !(IsAuto() && elapsed >= autoSeconds) && !((_skipNext || SpeedMode()) && elapsed >= kInputDelay);)
	{
		elapsed += GetWorld().FrameTime();
		co_await NextFrame();
	}
}

bool UIStoryPopup::LeaveFinishedBranch()
{
	// Nothing to do unless a branch is running and its last command has just been played.
	if (!_isCountID || _currentPlayContent->Num != _selectFinishID)
		return true;
	_isCountID = false;
	// One less than the target, because the loop adds one: for a target at index 12 this sets 11.
	// A target that is not found, or that is the very first command, gives a negative index and
	// ends the story.
	_nowIndex = _visualNovelInfo->IndexOfNum(_selectLastID) - 1;
	return _nowIndex >= 0;
}

// Input -----------------------------------------------------------------------------------------------------------------

bool UIStoryPopup::OnCallbackToggleButton(int index, SelectEvent cause)
{
	const bool isAuto = index == FToggle::ON;
	// Stored on a click only, so that the toggle set for an automatic battle does not overwrite
	// the player's own choice.
	if (cause == SelectEvent::Click)
		FSaveData::Instance().SetValue(eSAVETYPE::TEXT_AUTO, isAuto);
	kTalkUnit->SettingSkipButton(isAuto);
	if (isAuto)
		kSpeedToggle->SetToggle(FToggle::OFF);
	kSpeedToggle->SetActive(isAuto);
	return true;
}

bool UIStoryPopup::OnCallbackSpeedToggleBtn(int index, SelectEvent cause)
{
	if (cause != SelectEvent::Click)
		return true;
	FSaveData::Instance().SetValue(eSAVETYPE::TEXT_SPEED, index == FToggle::ON);
	// The current command began at normal speed and would play to its end, so it is cut short
	// here.
	_skipNext |= IsAuto() && index == FToggle::ON;
	return IsAuto();
}

void UIStoryPopup::OnClick_IDSkip()
{
	const double now = TaskLoop::Current().RealTime();
	// _lastInputTime holds the moment until which taps are ignored. A tap at 10.0 sets it to 10.2,
	// so one at 10.1 is dropped.
	if (IsAuto() || _blockClick || now < _lastInputTime)
		return;
	_skipNext = true;
	_lastInputTime = now + kInputDelay;
}

std::function<void()> UIStoryPopup::Cover()
{
	SetOtherPopupActive(true);
	// The function may be called after this popup is gone, so it holds a reference it can test.
	return [self = Ref<UIStoryPopup>(this)] {
		if (self)
			self->SetOtherPopupActive(false);
	};
}

void UIStoryPopup::OnClick_Skip()
{
	if (_visualNovelInfo->IsBrief && MayBeSkipped())
		ScenarioEnd();
	else
		CloseUI();
}

bool UIStoryPopup::MayBeSkipped() const { return _isStoryPlaying && !_isDisplayOther && !_bPopupClose; }

/// The back key always asks: it is pressed by habit, and the Skip button is not.
void UIStoryPopup::CloseUI()
{
	if (!MayBeSkipped())
		return;
	const auto skip = [self = Ref<UIStoryPopup>(this)] {
		if (self)
			self->ScenarioEnd();
	};
	// Cover runs while the closure is built, so the story is paused before the popup appears. If
	// the popup then fails to open, OnFrame lifts the pause.
	Manager().ShowUI<UIStorySkipPopup>(
		[script = _visualNovelInfo, resume = Cover(), skip](UIStorySkipPopup& popup) { popup.SetData(*script, resume, skip); });
}

void UIStoryPopup::OnClick_Log()
{
	if (_isDisplayOther || _bPopupClose)
		return;
	Manager().ShowUI<UIStoryLogPopup>([script = _visualNovelInfo, talks = _logList, resume = Cover()](
										  UIStoryLogPopup& popup) { popup.SetData(script, talks, resume); });
}

void UIStoryPopup::OnClick_Term()
{
	if (_isDisplayOther || _textTerm.empty())
		return;
	Manager().ShowUI<UIStoryWordPopup>(
		[terms = _textTerm, resume = Cover()](UIStoryWordPopup& popup) { popup.SetData(terms, resume); });
}

// Talk and choices ------------------------------------------------------------------------------------------------------

void UIStoryPopup::AddToBacklog(const VN_Talk& talk)
{
	// A talk is listed once by its Num, even if the story comes past it again.
	if (std::ranges::none_of(_logList, [&](const VN_Talk* logged) { return logged->Num == talk.Num; }))
		_logList.push_back(&talk);
}

void UIStoryPopup::SetTalkData(const VN_Talk& talk, const StoryDone& done)
{
	_textTerm = talk.TermIdx;
	AddToBacklog(talk);
	const std::vector<StoryUnit*> shown = Cast().ShownUnits();
	// The name stands at the x of the unit that is talking. If none of the shown units is, it gets
	// no position.
	const auto speaker = std::ranges::find_if(shown, &StoryUnit::IsTalking);
	kTalkUnit->PlaceName(speaker != shown.end() ? std::optional((*speaker)->Owner().LocalPosition().x) : std::nullopt);
	kTalkUnit->SetData(talk, done);
	Sound().PlayVoice(talk.Voice);
}

void UIStoryPopup::StopTalkUnit(const StoryDone& done)
{
	kTalkUnit->StopAction(done);
	_skipNext = false; // the tap that finished the typing does not go on as well
}

void UIStoryPopup::StartSelectTalk(const VN_SelectTalk& choice, const StoryDone& done)
{
	_skipNext = _isSelectButton = false;
	_selectIdx.reset();
	// Rows left over from a choice with more options must not stay visible.
	for (UIStoryListSlot* row : kFSlots)
		row->SetActive(false);
	// An option needs both a free row and a talk in the script to label it. Others are left out,
	// and the rows keep the option's own index.
	for (std::size_t i = 0; i < choice.SelectID.size() && i < kFSlots.size(); ++i)
	{
		const int index = _visualNovelInfo->IndexOfNum(choice.SelectID[i]);
		const auto* label =
			index < 0 ? nullptr : dynamic_cast<const VN_Talk*>(_visualNovelInfo->Data[static_cast<std::size_t>(index)].get());
		if (label == nullptr)
			continue;
		// Holds the first usable option until another is tapped. If option 0 has no label, this is
		// 1, and automatic or fast play takes it.
		_selectIdx = _selectIdx.value_or(i);
		kFSlots[i]->UpdateSlot(static_cast<int>(i), label->Desc, [this](UIStoryListSlot& row) {
			_isSelectButton = true;
			_selectIdx = static_cast<std::size_t>(row.Index());
		});
	}
	// With nothing to choose the command is over at once. _selectIdx stays empty, so the story
	// goes on with the command after the choice.
	if (!_selectIdx)
		return done();
	_blockClick = true;
	kTalkUnit->SetActiveSkipButton(false);
	if (!_logList.empty())
		kTalkUnit->ShowWhole(*_logList.back()); // a movement since then may have cleared it
	// The choice is passed by reference and lives in the script; the callback is copied, because
	// the caller's does not outlast the call.
	_selectTalkToken.Start(SelectTalkAsnyc(choice, done));
}

Task UIStoryPopup::SelectTalkAsnyc(const VN_SelectTalk& choice, StoryDone done)
{
	// The rows appear after this pause and after the typing has ended, so the line can be read
	// first.
	co_await Seconds(kChoiceDelay);
	while (kTalkUnit->IsPlayAnim())
		co_await NextFrame();
	SetActive(kSelectButtonList, true);
	kSelectButtonList->Reposition();

	// Automatic play takes the first option unless another is tapped in time, and waits again once it is switched off.
	for (float waited = 0; IsAuto() ? waited < kAutoTime : !_isSelectButton;)
	{
		// The gauge fills on the option that will be taken: after 0.5 of 2 seconds it shows 0.25.
		// A tap in automatic play moves it to the tapped row without starting the time again.
		for (std::size_t i = 0; i < kFSlots.size(); i++)
			kFSlots[i]->ShowAutoWait(IsAuto() && _selectIdx == i ? std::optional(waited / kAutoTime) : std::nullopt);
		waited = IsAuto() ? waited + GetWorld().FrameTime() : 0;
		co_await NextFrame();
	}
	StopSelectTalk(choice, done);
}

// Closes the choice, whether the wait ran out or the command was cut short. The first call takes
// the option out of _selectIdx; a later one finds it empty and only reports.
void UIStoryPopup::StopSelectTalk(const VN_SelectTalk& choice, const StoryDone& done)
{
	_selectTalkToken.Cancel();
	_blockClick = false;
	SetActive(kSelectButtonList, false);
	kTalkUnit->SetActiveSkipButton(_isStoryPlaying);
	if (const std::optional<std::size_t> chosen = std::exchange(_selectIdx, std::nullopt))
	{
		kTalkUnit->ResetTalkData();
		// Points at the option's own talk, which goes into the backlog but is not played, since
		// the loop goes on with the command after it.
		_nowIndex = _visualNovelInfo->IndexOfNum(choice.SelectID[*chosen]);
		AddToBacklog(dynamic_cast<const VN_Talk&>(*_visualNovelInfo->Data[static_cast<std::size_t>(_nowIndex)]));
		// The branch runs until the command with this Num has been played; LeaveFinishedBranch
		// then jumps to LastID.
		_selectFinishID = choice.EndID[*chosen];
		_selectLastID = choice.LastID;
		_isCountID = true;
	}
	done();
}

// SHOW and CLOSE --------------------------------------------------------------------------------------------------------

void UIStoryPopup::SetStoryStateData(const VN_Set& set, const StoryDone& done)
{
	_isStoryPlaying = set.Start;
	kTalkUnit->SetActiveSkipButton(set.Start);
	_waitToken.Start(AnimateTopBar(set.Start, done));
}

Task UIStoryPopup::AnimateTopBar(bool opens, StoryDone done)
{
	co_await NextFrame();
	kTopUIAnimation->Play(opens ? kTopOpen : kTopClose);
	while (kTopUIAnimation->IsPlaying())
		co_await NextFrame();
	done(); // the stop that follows ends the story
}

void UIStoryPopup::StopSetStoryState(const VN_Set& set, const StoryDone& done)
{
	// The animation is cancelled first, so that it cannot report after the stop. Show then puts
	// the bar into its pose even if the clip was cut.
	_waitToken.Cancel();
	kTopUIAnimation->Stop();
	kTopUIAnimation->Show(set.Start ? kTopOpen : kTopClose, 1);
	if (!set.Start)
		ScenarioEnd();
	done();
}
