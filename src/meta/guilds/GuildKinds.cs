/*
 * Defines the kinds, ranks and outcomes that the guild code passes around, each with a fixed
 * number that does not depend on the order of the names.
 */
namespace KalnMeta;

public enum GuildStatus { ACTIVE = 0, SUSPENDED = 1, DISBANDED = 2 }

public enum GuildJoinType { AUTO_ACCEPT = 0, REQUEST_TO_JOIN = 1 }

public enum GuildImprovementType { bombDamage = 0, maxMembers = 1, guildShopDailyDealSlots = 2 }

/// <summary>
/// The numbers form a ranking. GuildMember compares roles with &lt; and &gt; and finds the
/// neighbouring role with + 1 or - 1, so they must rise with rank and have no gaps: Officer (1) + 1
/// is CoLeader (2). None ranks below Member.
/// </summary>
public enum GuildMemberRole { None = -1, Member = 0, Officer = 1, CoLeader = 2, Leader = 3 }

public enum JoinOrLeave { Join = 0, Leave = 1 }

public enum CanCreateOrEditGuild
{
    Yes = 0,
    GuildNameTooShort = 1,
    GuildNameTooLong = 2,
    NameCannotBeChanged = 3,
    NotInGuild = 4,
    NotEnoughResources = 5,
}

public enum LeaveGuildResult { Ok = 0, Error = 1, ErrorLeaderNotLastMember = 2 }

/// <summary>
/// The chat treats InactiveLeader, GuildLevelUp and GuildCheatWarning as news even when the player
/// is their source. GiftingRequestCreated is the type of the messages built from gifting requests.
/// </summary>
public enum GuildEventType
{
    Unknown = 0,
    Ignore = 1,
    Create = 2,
    Chat = 3,
    FailedChatMessage = 4,
    Replay = 5,
    Join = 6,
    Leave = 7,
    Kick = 8,
    Promoted = 9,
    Demoted = 10,
    InactiveLeader = 11,
    RefreshGuildState = 12,
    GiftingRequestCreated = 13,
    DonateToGiftRequest = 14,
    GuildUpdated = 15,
    GuildBossEncounterCompleted = 16,
    GuildBossEncounterStarted = 17,
    GuildBossKilled = 18,
    SuspensionKick = 19,
    GuildUpdatedEvent = 20,
    GuildLevelUp = 21,
    GuildCheatWarning = 22,
    GuildQuestUpdated = 23,
    GuildWarTargetZoneSet = 24,
    GuildWarTargetZoneDestroyed = 25,
    GuildWarTargetMarked = 26,
    GuildWarTargetRemoved = 27,
    GuildWarAutoPickBattlefieldLevelSet = 28,
}

public enum ConnectionStatus { NotConnectedInitially = 0, Offline = 1, NotConnected = 2, Connecting = 3, Connected = 4 }

public enum CanAskGuildForUpgrade
{
    Yes = 0,
    CooldownNotOver = 1,
    UpgradeTooRare = 2,
    NotOnline = 3,
    GuildsNotUnlocked = 4,
    NotInGuild = 5,
    NotReachedXpLevel = 6,
}

public enum GuildJoinRequestResult
{
    CanRequestJoin = 0,
    MaxPendingRequestsReached = 1,
    CooldownAfterRejection = 2,
    PendingRequest = 3,
    AlreadyInGuild = 4,
    GuildsNotYetUnlocked = 5,
}
