/*
 * Converts settings to what the store holds and back. Passwords are sealed on the way in and
 * opened on the way out; lists of ids become one text with commas. A number read while missing is
 * first stored with the caller's default and then read back.
 */
#include "game/base/FSaveData.h"

#include "engine/core/Text.h"

/// These never lie in the store as they are.
static bool IsSecret(eSAVETYPE setting) { return setting == eSAVETYPE::User_AccountPW; }

// _ownStore is declared before _store and so exists when the reference binds to it; keep the
// members in that order.
FSaveData::FSaveData() : _ownStore(std::make_unique<Settings>()), _store(*_ownStore) {}
FSaveData::FSaveData(Settings& store, std::string keyFile) : _store(store), _secrets(std::move(keyFile)) {}

FSaveData::~FSaveData() = default;

void FSaveData::SetValue(eSAVETYPE setting, std::string_view value)
{
	// An empty password is stored as an empty text, without a seal.
	const bool sealed = IsSecret(setting) && !value.empty();
	_store.SetText(KeyOf(setting), sealed ? _secrets.Seal(value) : value);
}

void FSaveData::SetValueWithLongList(eSAVETYPE setting, std::span<const int64_t> ids)
{
	std::string text;
	for (const int64_t id : ids)
	{
		if (!text.empty())
			text += ',';
		text += std::to_string(id);
	}
	_store.SetText(KeyOf(setting), text);
}

int FSaveData::GetValueToInteger(eSAVETYPE setting, int missing)
{
	if (!HasKey(setting))
		SetValue(setting, missing);
	return _store.GetInt(KeyOf(setting), missing);
}

float FSaveData::GetValueToFloat(eSAVETYPE setting, float missing)
{
	if (!HasKey(setting))
		SetValue(setting, missing);
	return _store.GetFloat(KeyOf(setting), missing);
}

std::string FSaveData::GetValueToString(eSAVETYPE setting)
{
	// Only a secret is opened: another text that looks sealed comes back unchanged, and a password
	// that cannot be opened comes back empty.
	const std::string stored = _store.GetText(KeyOf(setting));
	// Older versions stored passwords unsealed; those are still good.
	return Secrets::IsSealed(stored) && IsSecret(setting) ? _secrets.Open(stored).value_or("") : stored;
}

std::vector<int64_t> FSaveData::GetValueToLongList(eSAVETYPE setting) const
{
	std::vector<int64_t> ids;
	ForEachPiece(_store.GetText(KeyOf(setting)), ',', [&ids](std::string_view piece) {
		// Skips empty pieces, so "3,,14" gives 3 and 14, and an empty text gives an empty list.
		if (!piece.empty())
			ids.push_back(ParseLong(piece));
	});
	return ids;
}

void FSaveData::DeleteKey(std::span<const eSAVETYPE> settings)
{
	for (const eSAVETYPE setting : settings)
		DeleteKey(setting);
}

void FSaveData::DeleteKey_Index(eSAVETYPE setting, int64_t count)
{
	for (int64_t i = 0; i < count; i++)
		_store.Delete(std::string(KeyOf(setting)) + "_" + std::to_string(i));
}

void FSaveData::ChangeAccount()
{
	using enum eSAVETYPE;
	// Settings not listed here outlive the change, so a new one that belongs to an account has to
	// be added.
	static constexpr eSAVETYPE kOfAccount[] = { LOBBY_THEMA_ID, LOBBY_THEMA_POS, BATTLE_AUTO, BATTLE_SPEED, ARENA_BATTLE_AUTO,
		CAM_EFFECT, BATTLE_CUT_SCENE_SKIP, TEXT_SPEED, TEXT_AUTO, PUSH_ENABLE, PUSH_NIGHT, PUSH_ENERGY, PUSH_ARENA, PUSH_SCHOOL,
		PORTAL_SUMMON_LOGS, UNIT_NEW_FLAG, BOOK_UNIT_NEW_FLAG, BOOK_WEAPON_NEW_FLAG, BOOK_USERMARK_NEW_FLAG,
		BOOK_USERMARK_CHAR_NEW_FLAG, FCM_Analystic_Flag, Bundle_MaxSize, Bundle_CurSize, Bundle_Finish, GYRO_ENABLE,
		LOBBY_DIALOGUE };
	DeleteKey(kOfAccount);
	_store.Delete("TeamBeforeRun");
}
