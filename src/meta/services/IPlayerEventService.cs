/*
 * Fetches leaderboards, profiles, guild lists and replays, and carries out guild actions such as
 * chat, roles and leaving. Requests return nothing themselves; their results come through the
 * optional callback. Failed requests can wait for a repetition, so a callback may come late, until
 * StopAllRetries ends the waiting.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Sends social requests, and those that do not change the player's state. They do not go through the queue of game events.</summary>
public interface IPlayerEventService
{
    bool IsConnected();
    /// <summary>
    /// May be null, so check it before using it as the player's id.
    /// </summary>
    string? GetLoginUserId();

    /// <summary>Cancels all waiting repetitions; their callbacks get the last error.</summary>
    void StopAllRetries();

    void GetPvpLeaderboard(EventCallback<GetPvpLeaderboardResponseDto>? callback);
    void GetPvpTrophyLeaderboard(EventCallback<GetPvpTrophyLeaderboardResponseDto>? callback);
    void GetLeaderboard(string leaderboardId, EventCallback<GetPvpLeaderboardResponseDto>? callback);
    void GetPlayerProfile(string requestedUserId, EventCallback<PlayerInfoResponseDto>? callback);
    void GetTransferCode(EventCallback<GetTransferCodeResponseDto>? callback);
    void Cheat_SetTransferCode(string code, EventCallback? callback);
    /// <summary>
    /// The level is an upper limit on what guilds require, not a lower one. Country and search text
    /// are null to leave them out.
    /// </summary>
    void ListGuilds(
        int maxRequiredHeroLevel, bool showFull, bool random, string? countryCode, bool experimental, EventCallback<ListGuildsResponseDto>? callback,
        string? nameOrTag);
    void ViewGuild(string guildId, string? guildTag, EventCallback<ViewGuildResponseDto>? callback);
    void LeaveGuild(string guildId, EventCallback? callback);
    void DisbandGuild(string guildId, EventCallback? callback);
    void KickGuildMember(string guildId, string userIdToKick, EventCallback<KickGuildMemberResponseDto>? callback);
    void SetGuildMemberRole(string guildId, string userId, string role, EventCallback? callback);
    void SendGuildChatMessage(string guildId, string message, EventCallback<SendGuildChatMessageResponseDto>? callback);
    void GetGuildSeasonLeaderboard(string guildId, EventCallback<GetGuildSeasonLeaderboardResponseDto>? callback);
    void GetGuildWarLeaderboard(string guildId, int season, EventCallback<GetGuildWarLeaderboardResponseDataDto>? callback);
    /// <summary>
    /// The response belongs to the stored replay; FetchReplay later needs its replay id, not the
    /// battle id passed here.
    /// </summary>
    void PostReplay(string? replay, string metaData, GameMode gameMode, string battleVersion, int battleId, EventCallback<PostReplayResponseDto>? callback);
    void FetchReplay(string replayId, EventCallback<FetchReplayResponseDto>? callback);
    void GetBattleVersions(EventCallback<GetBattleVersionsResponseDto>? callback);
}
