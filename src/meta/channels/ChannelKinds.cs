/*
 * Lists the channels and the events of the player's own channel, whose member names must equal the
 * names the server sends, since GetTypesByName builds the lookup from them.
 */
namespace KalnMeta;

public enum ChannelType { guild = 0, user = 1, test = 2, guildchat = 3, guildWar = 4, guildWarPrep = 5 }

public enum UserEventType
{
    /// <summary>
    /// As the default value it is left out of that lookup.
    /// </summary>
    Unknown = 0,
    KalnGuildBossNewSetAvailable = 1,
    NewGuildBossRewardAvailable = 2,
    NewGuildBossSeasonRewardAvailable = 3,
    LiveEventsUpdated = 4,
    NewInboxItemsAvailable = 5,
    ReferralStateUpdated = 6,
    QuestsUpdated = 7,
    SuspendedUpdated = 8,
    GuildQuestAdded = 9,
    GuildQuestClaimed = 10,
    GuildJoinRequestAccepted = 11,
    GuildJoinRequestRejected = 12,
    GuildJoinRequestNewApplication = 13,
    GuildJoinRequestCanceled = 14,
    GuildWarEndOfWarReward = 15,
    GuildWarEndOfSeasonReward = 16,
    GuildWarCheatEnded = 17,
    GuildWarPreparationCheatEnded = 18,
    WebPurchaseCompleted = 19,
}
