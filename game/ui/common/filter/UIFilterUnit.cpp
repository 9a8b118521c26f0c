/*
 * Turns taps on a row of chips into an eFilter mask. SetFilter stores the choices and the mask,
 * and Refresh draws both and gives each chip a callback into Change, which stores the new mask,
 * redraws and tells EventCallBack. The static functions build the choices. Their order decides
 * which bit a value gets, so it has to agree with whoever tests the mask.
 */
#include "game/ui/common/filter/UIFilterUnit.h"

#include "game/rules/Artifacts.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"

// The last chip, number 28, gets 2 << 28 = 1 << 29, which still fits a positive int. SetFilter
// drops the choices beyond it.
static constexpr size_t kMostChoices = 29; // bits of eFilter

static int BitOf(size_t choice) { return 2 << choice; }

void UIFilterChip::UpdateSlot(std::string_view text, std::string_view sprite, bool isOn, std::function<void()> callback)
{
	SetActive(!text.empty());
	kLabel->SetText(text);
	// An icon takes 30 of the label's width.
	kLabel->SetWidth(sprite.empty() ? 148 : 118);
	ShowSprite(kIconSpr, sprite);
	kSelSpr->SetActive(isOn);
	_callback = std::move(callback);
}

// EventCallBack is not called from here, since the mask comes from the caller.
void UIFilterUnit::SetFilter(Choices choices, eFilter filter)
{
	_choices = std::move(choices);
	_choices.resize(std::min(_choices.size(), kMostChoices));
	_mask = static_cast<int>(filter);
	isEnable = true;
	SetActive(true);
	Refresh();
}

void UIFilterUnit::Refresh()
{
	kToggleAll->UpdateSlot(Text("Filter_ALL"), {}, _mask == 0, [this] { Change(0); });
	GrowRows(kToggleList, _choices.size(), [this](UIFilterChip& chip, size_t i) {
		// The mask is read at the tap, not now, and the XOR sets the bit or clears it.
		chip.UpdateSlot(_choices[i].text, _choices[i].sprite, (_mask & BitOf(i)) != 0, [this, i] { Change(_mask ^ BitOf(i)); });
	});
	kFilterGrid->Reposition();
}

void UIFilterUnit::Change(int mask)
{
	if (!isEnable || mask == _mask)
		return;
	// Choosing every visible chip is the same as no filter. With three chips this becomes 2 | 4 |
	// 8 = 14, so a mask of 14 turns into 0 and only All is lit. A choice without text is left out,
	// as it has no chip to tap.
	int every = 0;
	for (size_t i = 0; i < _choices.size(); i++)
		every |= _choices[i].text.empty() ? 0 : BitOf(i);
	_mask = mask == every ? 0 : mask;
	Refresh();
	Notify(EventCallBack, Filter());
}

// Choices -------------------------------------------------------------------------------------------------------------

template <class Make>
static UIFilterUnit::Choices UpTo(auto last, Make make)
{
	// The first value is 1, so value 3 sits at index 2 and gets 2 << 2 = 1 << 3: the bit number is
	// the value itself.
	UIFilterUnit::Choices choices;
	for (int value = 1; value <= static_cast<int>(last); value++)
		choices.push_back(make(static_cast<decltype(last)>(value), value));
	return choices;
}

UIFilterUnit::Choices UIFilterUnit::Grades()
{
	return UpTo(GameInfo::Instance().GameConfig.UnitMaxGrade, [](int, int grade) {
		return Choice{ std::to_string(grade), "ico_grade1" };
	});
}

UIFilterUnit::Choices UIFilterUnit::Rarities()
{
	return UpTo(eRarityType::Rarity_Legend, [](auto rarity, int number) {
		return Choice{ Text(EnumText(rarity)), Format("mark_rarity_{0}", number) };
	});
}

UIFilterUnit::Choices UIFilterUnit::Attributes()
{
	return UpTo(eUnitAttributeType::Balance, [](auto type, int number) {
		return Choice{ Text(EnumText(type)), GetUnitAttributeTypeSprName_Slot(number) };
	});
}

UIFilterUnit::Choices UIFilterUnit::Dispositions()
{
	return UpTo(eUnitDispositionType::Sun, [](auto day, int number) {
		return Choice{ Text(EnumText(day)), GetUnitDispositionSprName_Slot(number) };
	});
}

UIFilterUnit::Choices UIFilterUnit::Classes()
{
	return UpTo(eClassType::Class_SPT, [](auto type, int) {
		return Choice{ Text(EnumText(type)), std::string(GetUnitClassTypeSprName(type)) };
	});
}

UIFilterUnit::Choices UIFilterUnit::CoreParts()
{
	return UpTo(eArtifactType::Pendant, [](auto part, int) {
		return Choice{ Text("Artifact_" + EnumText(part)), std::string(GetCorePartsSprName(part)) };
	});
}

UIFilterUnit::Choices UIFilterUnit::CoreSets()
{
	Choices choices;
	// Bits go by the position in the table, not by ID. A set of group 0 gets no chip, but its
	// empty choice keeps the bits of the sets after it in place.
	for (const ArtifactsSetRow& set : GameInfo::Instance().GameTable->ArtifactsSets)
		choices.push_back(set.SetGroup == 0
				? Choice{}
				: Choice{ Text(set.Name), GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(set.ID)) });
	return choices;
}

UIFilterUnit::Choices UIFilterUnit::SubOptions()
{
	Choices choices;
	// The order of the keys is the order of the bits: HP_RATE is 2, ATK_RATE 4 and EVD 512.
	for (const char* key : { "HP_RATE", "ATK_RATE", "DEF_RATE", "SPD_RATE", "CRI_RATE", "CRI_DMG", "CRI_RES", "ACC", "EVD" })
		choices.push_back({ Text(key) });
	return choices;
}

UIFilterUnit::Choices UIFilterUnit::SkillSlots()
{
	return UpTo(4, [](int, int slot) { return Choice{ Text("Filter_SkillSlot", slot) }; });
}
