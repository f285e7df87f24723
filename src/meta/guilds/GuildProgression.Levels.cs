/*
 * Turns the level config into XP thresholds and improvements, hands out level-up rewards, and
 * reads the guild's gifts and suspension. Questions about levels are answered from the config
 * alone, while a claim changes the stored guild state and gift queries go through to the inbox.
 * Claimed level-ups are remembered in a set that the handling of server answers consults later.
 * The cheats change the local copy and then fetch the server's state.
 */
using KalnCore;

namespace KalnMeta;

// What the guild has reached, and what it hands out
public sealed partial class GuildProgression
{
    /// <summary>
    /// Lives as long as this object. The guild id belongs to the key, because the same level can be
    /// claimed again in another guild.
    /// </summary>
    private readonly HashSet<(string? GuildId, Level Level)> _claimedLevelUps = [];

    public List<GuildLevelConfigDto>? GetGuildLevelConfigs() => _globalGuildLevelConfigDto;

    // The entry with the index "level" belongs to the next level, because levels are counted from 1.

    public int GetGuildXpForNextLevel(Level level) =>
        _globalGuildLevelConfigDto == null ? int.MaxValue : _globalGuildLevelConfigDto.ElementAtOrDefault((int)level)?.xp ?? 0;
    /// <summary>
    /// With three config entries, level 2 still finds a next entry and level 3 is the highest.
    /// Without a config the answer is true, which ends the loop in Cheat_AddGuildXp at once.
    /// </summary>
    public bool IsMaxGuildLevel(Level level) => _globalGuildLevelConfigDto == null || (int)level >= _globalGuildLevelConfigDto.Count;
    private List<GuildImprovementDto> GetGuildImprovements(Level level) => _globalGuildLevelConfigDto?.ElementAtOrDefault((int)level - 1)?.improvements ?? [];

    /// <summary>
    /// Walks back from the given level to the nearest entry that has this type of improvement. If
    /// levels 2 and 5 have one, level 4 gets the values of level 2.
    /// </summary>
    public (int Value1, int? Value2) GetLastGuildImprovementValues(Level level, GuildImprovementType type) =>
        _globalGuildLevelConfigDto?.Take((int)level).Reverse().Select(it => it.improvements?.Find(improvement => improvement.type == type))
            .FirstOrDefault(improvement => improvement != null) is { } last ? (last.guildImprovementValue1, last.guildImprovementValue2) : (0, null);

    public bool HasUnclaimedGuildLevelUp() => State?.GuildLevelUps is { Count: > 0 };

    /// <summary>
    /// Claims the first level-up in the list, one for each call, and returns null when there is
    /// nothing to claim. The rewards are granted locally before the server is told, and no answer
    /// is awaited.
    /// </summary>
    public GuildLevelUp? ClaimGuildLevelUp()
    {
        if (State is not { GuildLevelUps: [var levelUp, ..] } guild || GetCurrentGuildId() is not { } guildId) return null;
        _logger.AddBreadcrumb(LogTopic.Guild, "Claim guild level up {0}", levelUp.level);
        using DisposableList<Reward> rewards = ListPool<Reward>.GetDisposable();
        rewards.AddRange((levelUp.rewards?.rewards ?? []).Select(Reward.ForRewardDto));
        GuildLevelUp result = new()
        {
            emblemId = guild.EmblemId, name = guild.Name, level = levelUp.level, improvements = GetGuildImprovements(levelUp.level),
            rewards = _lootProgression.ProcessRewardsLocally(rewards, LootSource.Chest, null, applyBonuses: true).Rewards,
        };
        _gameEventService.ClaimGuildLevelUp(guildId, (int)levelUp.level);
        _claimedLevelUps.Add((guildId, levelUp.level));
        guild.GuildLevelUps.RemoveAt(0);
        Save();
        return result;
    }

    public void SetGuildXpAndLevelLocally(int guildXp, Level guildLevel)
    {
        if (State is not { } guild) return;
        (guild.Level, guild.Xp) = (guildLevel, guildXp);
        BroadcastGuildStateChanged(gotKickedOut: false);
    }

    public void Cheat_AddGuildXp(int xp)
    {
        if (State is not { } guild) return;
        // XP is a running total that level-ups do not use up. With thresholds of 100 for level 2
        // and 250 for level 3, 80 XP plus 90 gives 170, so level 1 rises to 2 and stops.
        Level level = guild.Level;
        while (!IsMaxGuildLevel(level) && guild.Xp + xp >= GetGuildXpForNextLevel(level)) level++;
        SetGuildXpAndLevelLocally(guild.Xp + xp, level);
        Save();
        FetchGuildState();
    }

    public void Cheat_AddGuildLevel(int levels)
    {
        if (State is not { } guild || IsMaxGuildLevel(guild.Level)) return;
        Level last = guild.Level;
        // Stops one level short of the target, because the XP for the next level is asked for
        // below. From level 3 with levels = 2, last becomes 4 and the XP for level 5 is reached.
        for (int i = 1; i < levels && !IsMaxGuildLevel(last + 1); i++) last++;
        Cheat_AddGuildXp(GetGuildXpForNextLevel(last) - guild.Xp);
    }

    public void Cheat_ResetGuildLocally()
    {
        // The id is read before the reset clears the guild. The answer is then handled as a join,
        // since a plain update is refused while the player has no guild.
        if (GetCurrentGuildId() is not { Length: > 0 } guildId) return;
        ResetGuildStateAndId(gotKickedOut: false);
        FetchGuildState(guildId, handleResponseAsJoinGuild: true);
    }

    // Gifts in the inbox

    private IEnumerable<IGuildRewardInboxItem> GetGuildInboxItems() =>
        _inboxProgression.GetInboxItems(InboxItemTypeExtensions.GetGuildInboxItemTypes()).OfType<IGuildRewardInboxItem>();

    public List<LootReward> ClaimGuildInboxItems() => _inboxProgression.ClaimInboxItems(InboxItemTypeExtensions.GetGuildInboxItemTypes());

    public Dictionary<DateTime, List<IGuildRewardInboxItem>> GetRewardedGuildInboxItemsGroupedByDay() =>
        _inboxProgression.GetInboxItemsGroupedByDay(InboxItemTypeExtensions.GetGuildInboxItemTypes())
            .Select(day => (day.Key, Items: day.Value.OfType<IGuildRewardInboxItem>().Where(item => item.rewards != null).ToList()))
            .Where(day => day.Items.Count > 0).ToDictionary(day => day.Key, day => day.Items);

    public int GetClaimableCommunityRewardResourceAmount(ResourceType resourceType) =>
        GetGuildInboxItems().Where(item => !item.claimed).SelectMany(item => item.GetConvertedRewards()).Where(reward => reward.IsResourceReward(resourceType))
            .Sum(reward => reward.Amount);

    public GuildSubscriptionClaimableInboxItem? GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem()
    {
        if (GetMyGuildMember() is not { } me) return null;
        // MaxBy gives null for an empty sequence. The newest subscription is dropped once its last
        // interval is reached and nextAvailableAt has passed; an older one is not tried instead.
        GuildSubscriptionClaimableInboxItem? newest =
            GetGuildInboxItems().OfType<GuildSubscriptionClaimableInboxItem>().Where(item => item.ownerId == me.UserId).MaxBy(item => item.createdAt);
        return newest != null && newest.latestScheduleInterval >= newest.intervalCount && newest.nextAvailableAt < Now ? null : newest;
    }

    public bool HasUnclaimedOfferRewards() => GetGuildInboxItems().Any(item => !item.claimed);

    public void HandleOnAllInboxItemsUpdated() => BroadcastGuildStateChanged(gotKickedOut: false);
    public void HandleOnInboxItemChanged(IInboxItem item) { }
    public void HandleOnInboxItemRemoved(InboxItemGUID id) { }

    // Suspension

    public bool IsGuildSuspended() => _featureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ForceGuildSuspended) || State?.IsSuspended == true;
    public string GetGuildSuspendedMessage() => IsGuildSuspended() ? State?.GuildSuspended?.message ?? "" : "";
}
