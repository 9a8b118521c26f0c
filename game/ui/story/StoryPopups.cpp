/*
 * Fills the popups that lie over the story player and reports back when they close. Data and
 * callbacks come in through SetData; the backlog and the glossary then draw them in InitComponent
 * and Renewal. Closing takes the callback out of its member before it is called, so that it cannot
 * run twice. A backlog row opens the glossary popup itself, with the terms of its own line. The
 * title card looks its episode up in the client table.
 */
#include "game/ui/story/StoryPopups.h"

#include "game/base/Application.h"
#include "game/services/ResourceMgr.h"
#include "game/story/StorySound.h"
#include "game/ui/common/widgets/Fill.h"

// Skipping --------------------------------------------------------------------------------------------------------------

static std::string FirstSpeakersPortrait(const VisualNovelInfo& script)
{
	// Talks without a picture are passed over, so a story that begins with a narrator shows the
	// first speaker who has one. Without such a talk the path is empty.
	for (const auto& command : script.Data)
		if (const auto* talk = dynamic_cast<const VN_Talk*>(command.get()); talk && !talk->FilePath.empty())
			return talk->FilePath + ".png";
	return "";
}

void UIStorySkipPopup::SetData(const VisualNovelInfo& script, std::function<void()> closed, std::function<void()> skipped)
{
	ShowTexture(kSpeakerTex, FirstSpeakersPortrait(script));
	kMainTitleLabel->SetText(script.MainTitle);
	kSubTitleLabel->SetText(script.SubTitle);
	kSkipDescLabel->SetText(script.Summary.empty() ? Text("Story_SkipNoSummary") : script.Summary);
	_closeCallback = std::move(closed);
	_skipCallback = std::move(skipped);
}

// The callback comes by value because the callers pass a member, which is cleared here before the
// call. Both members are emptied first, so closing again reports nothing. The base CloseUI is
// named outright, since the override would lead back into Leave.
void UIStorySkipPopup::Leave(std::function<void()> callback)
{
	_closeCallback = _skipCallback = nullptr;
	FComponent::CloseUI();
	if (callback)
		callback();
}

// The backlog -----------------------------------------------------------------------------------------------------------

void UIStoryLogListSlot::UpdateSlot(const VN_Talk& talk, const std::string& speaker)
{
	_soundPath = talk.Voice;
	_termList = talk.TremLog;
	kSoundBtn->SetActive(!_soundPath.empty());
	kTermButton->SetActive(!_termList.empty());
	kNameLabel->SetText(speaker);
	kTextLabel->SetText(talk.Desc);
	// Rows are used again for other talks, so a talk without a picture has to clear the old one.
	kTexture->SetTexture(talk.FilePath.empty()
			? nullptr
			: ResourceMgr::Instance().LoadAsset<Texture>(talk.FilePath + ".png", Application::Instance().ResType()));
	// Asked of the texture and not of the path, so the frame is hidden too when loading gave
	// nothing.
	kTextureRoot->SetActive(kTexture->GetTexture() != nullptr);
}

void UIStoryLogListSlot::OnClick_Sound() { ReplayVoice(_soundPath); }

void UIStoryLogListSlot::OnClick_Term()
{
	// The closure takes a copy of the terms, as the row may show another talk by the time the
	// popup asks for them. No closing callback is passed: the backlog stays open beneath.
	FManager::Instance().ShowUI<UIStoryWordPopup>([terms = _termList](UIStoryWordPopup& popup) { popup.SetData(terms); });
}

void UIStoryLogPopup::OnAwake()
{
	// Both functions read the members when the list calls them, so connecting once is enough for
	// whatever SetData brings later.
	kLogList->Connect([this] { return _logData.size(); },
		[this](UIStoryLogListSlot& row, int index) {
			const VN_Talk& talk = *_logData[static_cast<std::size_t>(index)];
			// An answer the player chose is shown under the player's nickname, not under the name
			// in the script.
			row.UpdateSlot(talk, _visualNovelInfo->IsAnswer(talk) ? GameInfo::Instance().UserData.NickName : talk.Name);
		});
}

void UIStoryLogPopup::SetData(
	std::shared_ptr<const VisualNovelInfo> script, std::vector<const VN_Talk*> talks, std::function<void()> closed)
{
	// The titles are read before the script is moved away; afterwards the parameter is null.
	kMainTitle->SetText(script->MainTitle);
	kSubTitle->SetText(script->SubTitle);
	_visualNovelInfo = std::move(script);
	_logData = std::move(talks);
	_cancelCallBack = std::move(closed);
}

void UIStoryLogPopup::InitComponent()
{
	kLogList->RefreshAllItem();
	kEmptyObj->SetActive(_logData.empty());
}

void UIStoryLogPopup::Renewal()
{
	// A fresh opening goes to the newest talk, with 8 talks to index 7. A mere refresh leaves the
	// list where the player scrolled it.
	if (!_logData.empty() && IsFromStart())
		kLogList->SpringSetFocus(static_cast<int>(_logData.size()) - 1, 0, true);
}

void UIStoryLogPopup::CloseUI()
{
	FComponent::CloseUI();
	if (const auto closed = std::exchange(_cancelCallBack, nullptr))
		closed();
}

// The glossary ----------------------------------------------------------------------------------------------------------

void UIStoryWordPopup::SetData(std::vector<TermParam> terms, std::function<void()> closed)
{
	if (terms.empty())
		return;
	_termList = std::move(terms);
	_callBack = std::move(closed);
}

void UIStoryWordPopup::InitComponent()
{
	_nowSelectNum = 0;
	// Dots are added when there are too few and kept for later. After 5 terms and then 3, five
	// dots exist and the last two are hidden below.
	while (_indicatorList.size() < _termList.size())
	{
		Object& dot = kIndicatorOffSpr->Owner().Clone();
		dot.SetParentLocally(&kIndicatorList->Owner());
		dot.SetName(Format("indicator{0}", _indicatorList.size()));
		_indicatorList.push_back(dot.Find<Sprite>());
	}
	// A single term needs no dots, so they show from two terms on.
	for (std::size_t i = 0; i < _indicatorList.size(); ++i)
		SetActive(_indicatorList[i], _termList.size() > 1 && i < _termList.size());
	kIndicatorList->Reposition();
}

void UIStoryWordPopup::Renewal()
{
	const auto page = static_cast<std::size_t>(_nowSelectNum);
	// Without terms an empty one is shown, which clears both labels.
	const TermParam term = page < _termList.size() ? _termList[page] : TermParam();
	kNameLabel->SetText(term.Title);
	kDescLabel->SetText(term.Desc);
	kLeftBtn->SetActive(page > 0);
	kRightBtn->SetActive(page + 1 < _termList.size());
	for (std::size_t i = 0; i < _indicatorList.size(); ++i)
		_indicatorList[i]->SetColor((i == page ? kIndicatorOnSpr : kIndicatorOffSpr)->GetColor());
	// Measured after the text is set, because the label's height follows from it. The arrow shows
	// when the text is taller than the view.
	_isScroll = kScrollview->GetPanel().ViewSize().y < static_cast<float>(kDescLabel->Height());
	kScrollArrSpr->SetActive(_isScroll);
	kScrollview->InvalidateBounds();
	if (IsFromStart())
		kScrollview->ResetPosition();
}

void UIStoryWordPopup::OnFrame()
{
	constexpr float kAtEnd = 0.95f;
	if (_isScroll)
		kScrollArrSpr->SetActive(kScrollview->DragAmount().y <= kAtEnd);
}

void UIStoryWordPopup::TurnPage(int step)
{
	// A step past either end keeps the page: on page 2 of 3 terms, a step of 1 gives 3, which is
	// refused. The signed size lets -1 compare correctly.
	if (const int page = _nowSelectNum + step; page >= 0 && page < std::ssize(_termList))
		_nowSelectNum = page;
	RenewalFromStart();
}

void UIStoryWordPopup::CloseUI()
{
	if (const auto closed = std::exchange(_callBack, nullptr))
		closed();
	FComponent::CloseUI();
}

// The title card --------------------------------------------------------------------------------------------------------

void UIStoryOpenPopup::Renewal()
{
	const StageEpisodeRow* row = GameInfo::Instance().GameClientTable->FindStageEpisode(
		[this](const StageEpisodeRow& episode) { return episode.Episode == _episode; });
	// An unknown episode is logged and the labels keep their text.
	if (row == nullptr)
		return Log::Error(Format("There is no episode {0}.", _episode));
	kEpisodeNumLabel->SetText(Format("{0}", row->Episode));
	kEpisodeTitleLabel->SetText(Text(row->Name));
}
