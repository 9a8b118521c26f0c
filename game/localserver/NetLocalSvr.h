/// The offline server: it answers the request senders while GameInfo::NetFlag is false.
///
/// Each `Proc_...` is the twin of a sender. It changes the records of GameInfo directly, by simplified rules, commits the
/// account to the disk in one transaction, and returns a LocalResult. The answers come in families, a base class each.
#pragma once

#include "game/base/Singleton.h"
#include "game/localserver/ArenaAnswers.h"
#include "game/localserver/ArtifactAnswers.h"
#include "game/localserver/ClubAnswers.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/LocalAccount.h"
#include "game/localserver/LoginAnswers.h"
#include "game/localserver/MissionAnswers.h"
#include "game/localserver/PortalAnswers.h"
#include "game/localserver/SchoolAnswers.h"
#include "game/localserver/StageAnswers.h"
#include "game/localserver/StoreAnswers.h"
#include "game/localserver/TowerAnswers.h"
#include "game/localserver/UnitAnswers.h"
#include "game/localserver/UserAnswers.h"

/// What the families share. A base class, so that it is constructed before them.
struct LocalSvrCore
{
	explicit LocalSvrCore(GameInfo& info) : account(info), ledger(info, account.NextUID), shared(info, account, ledger) {}

	LocalAccount account;
	Ledger ledger;
	Answers shared;
};

class NetLocalSvr : public Singleton<NetLocalSvr>,
					private LocalSvrCore,
					public ArenaAnswers,
					public ArtifactAnswers,
					public ClubAnswers,
					public LoginAnswers,
					public MissionAnswers,
					public PortalAnswers,
					public SchoolAnswers,
					public StageAnswers,
					public StoreAnswers,
					public TowerAnswers,
					public UnitAnswers,
					public UserAnswers
{
public:
	/// For GameInfo::Mutable(), which must outlive it.
	NetLocalSvr();
	explicit NetLocalSvr(GameInfo& info);

	/// For changes that no answer made. Does nothing while nobody is logged in offline.
	void SaveLocalData() { account.Commit(); }
	/// For tests and tools that stock an account.
	Ledger& GetLedger() { return ledger; }
};
