using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>What the game knows of a guild: the player's own, which is saved, or another one that he looks at.</summary>
public class GuildState
{
    public string? Id;
    public string? Tag;
    public string? Name;
    /// <summary>Earlier names of the guild. Rewards of a war contain the name from that time.</summary>
    public List<string> FormerNames = [];
    public int NameChangesAmount;
    public string? Description;
    public string? EmblemId;
    public Level Level = new(1);
    public int Xp;
    /// <summary>New levels whose reward the player has not claimed, the oldest first.</summary>
    public List<GuildLevelUpDto>? GuildLevelUps;
    /// <summary>Players who want to join.</summary>
    public List<GuildJoinRequestDto> JoinRequests = [];
    public List<GuildQuestData> Quests = [];
    [JsonProperty] public string? CountryCode { get; private set; } = "";
    public int MinLevelCriteria;
    public GuildJoinType GuildJoinType;
    public int MaxMembersAmount;
    public int TotalDonated;
    /// <summary>The rank; null when it was not asked for.</summary>
    public int? Rank;
    public int LastGuildWarRank;
    public int TotalPlayerPower;
    public long LatestGuildEventId;
    public bool IsMyGuild;
    public bool IsSuspended;
    public GuildSuspendedDto? GuildSuspended;
    public List<GuildMember> Members = [];
    public List<GiftingRequest> GiftingRequests = [];

    public void SetIdAndName(string? id, string? name)
    {
        if (id != Id) FormerNames.Clear();
        else if (Name != null && Name != name) FormerNames.Add(Name);
        (Id, Name) = (id, name);
    }

    public bool HasOrHadName(string? name) => name != null && (name == Name || FormerNames.Contains(name));
    public void SetCountryCode(string? countryCode) => CountryCode = countryCode ?? "";

    public void AddGuildMember(
        string userId, string? displayName, string? avatarId, string? frameId, int heroLevel, GuildMemberRole role, bool me, DateTime lastActivityOn,
        Dictionary<string, int>? seasonBuffContributions)
    {
        SocialUser user = new();
        user.Set(userId, displayName, new(avatarId, frameId), me, heroLevel);
        Members.Add(new(user, role, lastActivityOn, seasonBuffContributions));
    }

    public void AddGiftingRequest(
        RewardType rewardType, string rewardId, int rewardAmount, int receivedAmount, string requestId, string recipientUserId, long createdAt,
        List<GiftingRequestDonation> donations) => GiftingRequests.Add(
            new(new() { type = rewardType, id = rewardId, amount = rewardAmount }, receivedAmount, requestId, recipientUserId, createdAt, donations));

    public void RemoveGiftingRequest(string requestId)
    {
        if (GetGiftingRequest(requestId) is { } request) GiftingRequests.Remove(request);
    }

    public GiftingRequest? GetGiftingRequest(string? requestId) => GiftingRequests.Find(request => request.Id == requestId);
    public List<GiftingRequest> GetGiftingRequestsFrom(string userId) => GiftingRequests.FindAll(request => request.Recipient == userId);

    public GuildMember? Me() => Members.Find(member => member.IsMe);
    public bool HasMe() => Me() != null;
    public bool IsFull() => Members.Count >= MaxMembersAmount;
    public GuildMember? GetGuildMember(string? userId) => Members.Find(member => member.UserId == userId);
    public bool RemoveGuildMember(string userId) => GetGuildMember(userId) is { } member && Members.Remove(member);

    /// <summary>Changes a member's role. When a new leader is named, the old one gives up the role.</summary>
    /// <returns>Whether the guild has this member.</returns>
    public bool SetGuildMemberRole(string? userId, GuildMemberRole role)
    {
        if (GetGuildMember(userId) is not { } member) return false;
        if (role == GuildMemberRole.Leader) SetNewLeader(member);
        else member.role = role;
        return true;
    }

    public void SetNewLeader(GuildMember newLeader)
    {
        foreach (GuildMember member in Members)
        {
            if (member.role == GuildMemberRole.Leader) member.role = GuildMemberRole.CoLeader;
        }
        newLeader.role = GuildMemberRole.Leader;
    }

    public void UpdateInfo(
        string? guildId, string? guildName, string? guildDescription, string? icon, string? countryCode, int minLevelCriteria, GuildJoinType guildJoinType)
    {
        SetIdAndName(guildId, guildName);
        (Description, EmblemId) = (guildDescription, icon);
        (CountryCode, MinLevelCriteria, GuildJoinType) = (countryCode, minLevelCriteria, guildJoinType);
    }
}

/// <summary>A member asks the guild for something.</summary>
public class GiftingRequest
{
    public RewardDto Reward = new();
    public int ReceivedAmount;
    public string Id = "";
    /// <summary>The id of the member who asked.</summary>
    public string Recipient = "";
    /// <summary>When the request was made, in milliseconds since 1970; so are the times of donations.</summary>
    public long CreatedAt;
    public List<GiftingRequestDonation> Donations = [];

    public GiftingRequest() { }

    public GiftingRequest(RewardDto reward, int receivedAmount, string id, string recipient, long createdAt, List<GiftingRequestDonation> donations)
    {
        Reward = reward;
        UpdateReceivedAmount(receivedAmount);
        (Id, Recipient, CreatedAt, Donations) = (id, recipient, createdAt, donations);
    }

    /// <summary>Changes the number of pieces received, which never exceeds the number asked for.</summary>
    /// <returns>Whether the number has changed.</returns>
    public bool UpdateReceivedAmount(int change)
    {
        int before = ReceivedAmount;
        ReceivedAmount = Math.Min(Math.Max(before + change, 0), Reward.amount);
        return ReceivedAmount != before;
    }

    public bool Fulfilled() => ReceivedAmount >= Reward.amount;
    public List<GiftingRequestDonation> DonationsSince(long timestamp) => Donations.FindAll(donation => donation.donatedAt > timestamp);
}

public class GiftingRequestDonation(string userId, long donatedAt)
{
    public string userId = userId;
    public long donatedAt = donatedAt;
}

/// <summary>The details of a guild that the player can choose.</summary>
public struct GuildStateUpdate
{
    public string? Name;
    public string? Description;
    public string? EmblemId;
    public string? CountryCode;
    public int MinLevelCriteria;
    public GuildJoinType GuildJoinType;
}

/// <summary>What a new level of the guild brought.</summary>
public class GuildLevelUp
{
    public string? emblemId;
    public string? name;
    public Level level = new(1);
    public List<LootReward> rewards = [];
    public List<GuildImprovementDto> improvements = [];
}
