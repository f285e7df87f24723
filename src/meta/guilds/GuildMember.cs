/*
 * Describes a guild member and decides by role what he may do to others. A member holds a
 * SocialUser for his identity and adds role, last activity and buff counts; a join request holds
 * the same kind of user with the time he applied. The permission checks depend on the numeric
 * order of GuildMemberRole. The methods that return a new role first ask for permission, then move
 * one step from the other member's role, not from the caller's.
 */
using Newtonsoft.Json;

namespace KalnMeta;

public class SocialUser
{
    public string userId = "";
    public string? displayName;
    public AvatarData avatar = new();
    /// <summary>Whether the member is the player himself.</summary>
    public bool me;
    public int heroLevel;

    public void Set(string userId, string? displayName, AvatarData avatar, bool me, int heroLevel) =>
        (this.userId, this.displayName, this.avatar, this.me, this.heroLevel) = (userId, displayName, avatar, me, heroLevel);
    /// <summary>
    /// Copies the values into this object instead of replacing it, so a GuildMember that holds it
    /// shows the new values.
    /// </summary>
    public void Set(SocialUser other) => Set(other.userId, other.displayName, other.avatar, other.me, other.heroLevel);
    /// <summary>
    /// Changes only what is shown of the user; the id, the level and the mark for the player
    /// himself stay.
    /// </summary>
    public void Update(string? displayName, AvatarData avatar) => (this.displayName, this.avatar) = (displayName, avatar);
}

/// <summary>Somebody who wants to join the player's guild.</summary>
public class JoinGuildRequestUser
{
    public SocialUser user = new();
    public DateTime appliedOn;

    public JoinGuildRequestUser() { }
    public JoinGuildRequestUser(SocialUser user, DateTime appliedOn) => (this.user, this.appliedOn) = (user, appliedOn);
}

public class GuildMember
{
    public SocialUser user = new();
    public GuildMemberRole role;
    /// <summary>The time by the server's clock.</summary>
    public DateTime lastActivityOn;
    public Dictionary<string, int>? seasonBuffContributions;

    public GuildMember() { }

    /// <summary>
    /// Keeps the given user object, not a copy, so later changes to it show in this member.
    /// </summary>
    public GuildMember(SocialUser user, GuildMemberRole role, DateTime lastActivityOn, Dictionary<string, int>? seasonBuffContributions) =>
        (this.user, this.role, this.lastActivityOn, this.seasonBuffContributions) = (user, role, lastActivityOn, seasonBuffContributions);

    /// <summary>
    /// This and the next properties only forward to the user, which is serialized itself, so they
    /// are kept out of the JSON.
    /// </summary>
    [JsonIgnore] public string UserId => user.userId;
    [JsonIgnore] public string? PlayerName => user.displayName;
    [JsonIgnore] public bool IsMe => user.me;
    [JsonIgnore] public AvatarData avatar { get => user.avatar; set => user.avatar = value; }

    /// <summary>Notes the last activity; an earlier time than the known one is ignored.</summary>
    public void UpdateActivity(DateTime activityOn)
    {
        if (activityOn > lastActivityOn) lastActivityOn = activityOn;
    }

    public string NullSafePlayerName() => PlayerName ?? "[Unknown]";

    /// <summary>
    /// True for CoLeader and Leader.
    /// </summary>
    public bool AllowedToEditGuild() => role > GuildMemberRole.Officer;
    public bool AllowedToHandleGuildJoinRequests() => role > GuildMemberRole.Member;
    /// <summary>
    /// Needs a strictly higher role. An officer can remove a member but not another officer, and
    /// nobody can remove himself.
    /// </summary>
    public bool AllowedToKickoutAnotherGuildMember(GuildMember other) => other.role < role;
    /// <summary>
    /// Needs at least CoLeader and a role above the other's. A co-leader can thus raise an officer
    /// to co-leader, his own rank, but can't raise another co-leader.
    /// </summary>
    public bool AllowedToPromoteAnotherGuildMember(GuildMember other) => role > GuildMemberRole.Officer && other.role < role;
    public bool AllowedToDemoteAnotherGuildMember(GuildMember other) => AllowedToPromoteAnotherGuildMember(other);
    /// <summary>
    /// Null for a leader, since no role follows; otherwise the next higher one.
    /// </summary>
    public GuildMemberRole? GetPossiblePromotion() => role == GuildMemberRole.Leader ? null : role + 1;
    /// <summary>
    /// Null for a member, so that a demotion does not lead to None.
    /// </summary>
    public GuildMemberRole? GetPossibleDemotion() => role == GuildMemberRole.Member ? null : role - 1;

    /// <returns>The new role, or null when the other may not be promoted.</returns>
    public GuildMemberRole? CanPromoteOtherGuildMemberTo(GuildMember other) => AllowedToPromoteAnotherGuildMember(other) ? other.GetPossiblePromotion() : null;

    /// <returns>The new role, or null when the other may not be demoted.</returns>
    public GuildMemberRole? CanDemoteOtherGuildMemberTo(GuildMember other) => AllowedToDemoteAnotherGuildMember(other) ? other.GetPossibleDemotion() : null;

    /// <summary>
    /// Counts one contribution to the buff. A buff that is not yet listed reads as 0, so the first
    /// call stores 1 and the second 2. An empty id is ignored, and the dictionary is created only
    /// when it is needed.
    /// </summary>
    public void AddBuffContribution(string? buffId)
    {
        if (string.IsNullOrEmpty(buffId)) return;
        seasonBuffContributions ??= [];
        seasonBuffContributions[buffId] = seasonBuffContributions.GetValueOrDefault(buffId) + 1;
    }
}

/// <summary>Converts roles to and from the names that the server uses.</summary>
public static class GuildMemberRoleExtensions
{
    /// <summary>
    /// The names for Officer, CoLeader and Leader must equal those in Parse, or a role would come
    /// back as Member. "MEMBER" needs no case there, because the default already gives Member.
    /// </summary>
    public static string GetDtoString(this GuildMemberRole role) => role switch
    {
        GuildMemberRole.Member => "MEMBER",
        GuildMemberRole.Officer => "OFFICER",
        GuildMemberRole.CoLeader => "CO_LEADER",
        GuildMemberRole.Leader => "LEADER",
        _ => "What?!",
    };

    /// <returns>A plain member for an unknown name.</returns>
    public static GuildMemberRole Parse(string? role) => role switch
    {
        "OFFICER" => GuildMemberRole.Officer,
        "CO_LEADER" => GuildMemberRole.CoLeader,
        "LEADER" => GuildMemberRole.Leader,
        _ => GuildMemberRole.Member,
    };
}
