/*
 * Answers questions about drop tables, draws rewards from them without giving any, and keeps the
 * state that carries over between draws. Table lookups read _lootConfig at the moment of the call,
 * while the drawing itself is done by the loot calculator. The draws here go through
 * GenerateRewardsFromDroptable, which gathers the player's state once and passes it on by
 * reference to the later draws of the same action. Roll counts, mercy counts and open drafts live
 * in lootProgressionData; adding a roll, clearing an urn and storing a draft also save the
 * player's progress.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LootProgression
{
    public const string TABLE_TYPE_POWER_LEVEL = "powerLevel", TABLE_TYPE_RANDOM_ROLL = "randomRoll", TABLE_TYPE_URN_OF_BALLS = "urnOfBalls",
        TABLE_TYPE_DRAFT = "draft", TABLE_TYPE_DROP_ALL = "dropAll", TABLE_TYPE_MERCY = "mercy";

    /// <summary>An invented urn that counts, for each drop table, how many of its fixed first draws have been given.</summary>
    public const string HARDCODED_DROPS_ROLLS_FAKE_URN_NAME = "hardcodedDrops";

    // Answers from the configuration

    public Reward GetReward(string rewardId, int amount) => lootCalculator.GetRewardBySpecificName(rewardId, amount);
    public DropTableInfo GetDropTableInfo(string dropTableId) => lootCalculator.GetDropTableInfo(dropTableId);
    public PossibleReward CalculatePossibleReward(
        string productIdOrTable, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, LiveEventId? liveEventId) =>
        lootCalculator.CalculatePossibleReward(productIdOrTable, lootSource, additionalLootSourceData, liveEventId);
    /// <summary>
    /// A missing configuration, one without tables and an unknown id all end in null. IsDropTable
    /// and the getters for rewards, text key and icon build on that, so they need no check of their
    /// own.
    /// </summary>
    public static DropTableConfigDto? GetDropTableConfig(string dropTableId, LootConfigDto? lootConfigDto) => lootConfigDto?.dropTables?.GetValueOrDefault(dropTableId);
    public static DropTableType GetDropTableType(string dropTableId, LootConfigDto? lootConfigDto) =>
        DropTableTypes.GetDropTableTypeFromConfig(GetDropTableConfig(dropTableId, lootConfigDto)?.type);
    public DropTableType GetDropTableType(string dropTableId) => GetDropTableType(dropTableId, _lootConfig);
    public bool IsDropTable(string possibleDropTableId) => GetDropTableConfig(possibleDropTableId, _lootConfig) != null;
    /// <summary>
    /// For a known table this is the list of the configuration itself, so a caller that changed it
    /// would change the table for later calls too.
    /// </summary>
    public List<KalnRewardConfigDto> GetDropTableRewards(string dropTableId) => GetDropTableConfig(dropTableId, _lootConfig)?.rewards ?? [];
    public string? GetDropTableLocaKey(string dropTableId) => GetDropTableConfig(dropTableId, _lootConfig)?.locaKey;
    public string? GetDropTableIcon(string dropTableId) => GetDropTableConfig(dropTableId, _lootConfig)?.icon;

    // Drawing rewards without giving them

    public List<Reward> ResolveDroptableRewards(List<Reward> rewards, IRandomGenerator random, IBreadcrumbLogger? breadcrumbLogger)
    {
        PlayerStateInfo? player = null;
        List<Reward> resolved = [];
        foreach (Reward reward in rewards)
        {
            if (!reward.IsDropTable())
            {
                resolved.Add(reward);
                continue;
            }
            foreach (Reward rolled in GenerateRewardsFromDroptable(reward.Id!, random, ref player, breadcrumbLogger, null) ?? [])
            {
                // A table is drawn once and its result multiplied, not drawn again for each unit
                // of the amount. A table reward with amount 3 whose draw gives 50 gold becomes 150
                // gold.
                rolled.Amount *= reward.Amount;
                resolved.Add(rolled);
            }
        }
        return resolved;
    }

    public List<Reward> GenerateRewardsFromNpcLootLocally(IRandomGenerator random, string unitIdWithLevel, IBreadcrumbLogger? breadcrumbLogger)
    {
        PlayerStateInfo? player = null;
        string unitId = UnitNamingConventions.GetUnitIdWithoutLevel(unitIdWithLevel);
        UnitLevel level = UnitNamingConventions.GetLevelFromUnitId(unitIdWithLevel);
        breadcrumbLogger?.AddBreadcrumb(LogTopic.Loot, "check loot for {0}/{1}", unitId, level);
        List<Reward> rewards = [];
        List<Loot> loots = _unitProgression.GetNpcLoot(unitId, level);
        breadcrumbLogger?.AddBreadcrumb(LogTopic.Loot, "loot config for NPC {0}: {1}", unitIdWithLevel, $"[{string.Join(", ", loots.Select(loot => loot.Table))}]");
        foreach (Loot loot in loots)
        {
            rewards.AddRange(GenerateRewardsFromDroptable(loot.Table, random, ref player, breadcrumbLogger, null) ?? []);
        }
        return rewards;
    }

    /// <param name="player">The player's state, made by the first draw, so that all draws of an action use the same.</param>
    private Reward[]? GenerateRewardsFromDroptable(
        string droptableId, IRandomGenerator random, ref PlayerStateInfo? player, IBreadcrumbLogger? breadcrumbLogger, LiveEventId? liveEventId)
    {
        // Later draws of the action see the state as it was at the first one. The eligible units,
        // for example, are not worked out again after a hero has been given between two tables.
        player ??= GetPlayerState();
        return lootCalculator.Calculate(random, player.Value, droptableId, breadcrumbLogger, liveEventId);
    }

    private PlayerStateInfo GetPlayerState() => new(
        _playerProgression.GetPowerLevel(), _unitProgression.GetUnlockedUnitIds(), GetEligibleUnits(), _productProgression.GetCompletedOfferLiveEventIds(),
        newPlayerBoostProgression.GetActiveDropTableTags(), GetMercyMissState());

    /// <summary>
    /// A unit without requirements counts as eligible; the others must pass IsEligible.
    /// </summary>
    public List<string> GetEligibleUnits() =>
        [.. _unitProgression.GetLineupUnitsEligibility().Where(unit => unit.Value == null || IsEligible(unit.Key, unit.Value)).Select(unit => unit.Key)];

    private bool IsEligible(string unitId, UnitEligibilityRequirements requirements)
    {
        bool owned = _unitProgression.HasUnitUnlocked(unitId);
        // Owning the unit decides which flag counts here and which timestamp counts below, so the
        // same unit can be open to new players and closed to its owners, or the other way round.
        if (!(owned ? requirements.canDropIfHeroUnlocked : requirements.canDropIfHeroNotUnlocked)) return false;
        // Levels count from one and locations from zero: level 5 asks whether location 4 is won. A
        // campaign that can't be found counts as not won, while a level of zero or less sets no
        // condition.
        if (requirements.campaign is { level: > 0 } campaign
            && _campaignProgressions.GetCampaign(campaign.campaignType, campaign.campaignId!)?.HasWonLocation(campaign.level - 1) != true) return false;
        long? from = owned ? requirements.timestampIfHeroUnlocked : requirements.timestampIfHeroNotUnlocked;
        // A comparison with null is false, so a unit without a timestamp passes. With a timestamp
        // of 1000 the unit is refused at 999 and allowed from 1000 on, in milliseconds.
        return !(from > services.Time.GetServerTimeUtcAsDateTime().ToMillisSince1970Long());
    }

    // Choices of one reward among several

    public bool HasPendingDraft() => lootProgressionData.HasPendingDraftReward();
    public PendingDraftReward? GetNextPendingDraft() => lootProgressionData.GetNextDraftPendingReward();
    public void ConsumePendingDraftReward() => lootProgressionData.ConsumePendingDraftReward();

    private void CreatePendingDraft(string dropTableId, int amount)
    {
        // The draw that led to this choice may still be going on, so its random numbers are left alone.
        RandomGenerator random = new();
        random.Initialize();
        PlayerStateInfo? player = null;
        PendingDraftReward draft = new() { SourceDropTable = dropTableId, SourceAmount = amount };
        foreach (KalnRewardConfigDto entry in GetDropTableRewards(dropTableId))
        {
            foreach (Reward option in GenerateRewardsFromDroptable(entry.reward, random, ref player, null, null) ?? [])
            {
                // The amount comes from the draft and the entry, not from the draw. Amount 2 with
                // amountMin 5 offers 10, and an amountMin of zero counts as one and offers 2.
                draft.Rewards.Add(new() { resourceCategory = option.ResourceCategory, id = option.Id, type = option.Type, amount = amount * Math.Max(1, entry.amountMin) });
            }
        }
        // A choice without any reward could never be closed.
        if (draft.Rewards.Count == 0) return;
        lootProgressionData.AddPendingDraftReward(draft);
        Save();
    }

    // The state between two draws

    public Dictionary<string, int> GetRolls(string urnName) => lootProgressionData.GetRolls(urnName);
    /// <summary>
    /// A table that has no count yet gives 0, the index of its first fixed draw.
    /// </summary>
    public int GetCurrentIndexOfHardcodedDrop(string dropTableId) => GetRolls(HARDCODED_DROPS_ROLLS_FAKE_URN_NAME).GetValueOrDefault(dropTableId);

    public void IncrementIndexOfHardcodedDrop(string dropTableId)
    {
        Breadcrumb("Increment index of hardcoded drop: {0}", dropTableId);
        AddRollLocally(HARDCODED_DROPS_ROLLS_FAKE_URN_NAME, dropTableId);
    }

    public void AddRollLocally(string urnName, string rolledValue)
    {
        Breadcrumb("Add roll: {0}, value: {1}", urnName, rolledValue);
        lootProgressionData.SaveRoll(urnName, rolledValue);
        Save();
    }

    public void ClearUrnLocally(string urnName)
    {
        Breadcrumb("Clear urn: {0}", urnName);
        lootProgressionData.Clear(urnName);
        Save();
    }

    public SummoningProgressData? GetSummoningProgress() => lootProgressionData.GetSummoningProgress();
    public Dictionary<string, int> GetMercyMissState() => lootProgressionData.GetMercyMissState();
    public int GetMercyMisses(string mercyStateIdentifier) => lootProgressionData.GetMercyMisses(mercyStateIdentifier);
    /// <summary>
    /// Changes only the data and does not call Save, unlike AddRollLocally; the same goes for
    /// resetting and setting misses.
    /// </summary>
    public void AddMercyMiss(string mercyStateIdentifier) => lootProgressionData.AddMercyMiss(mercyStateIdentifier);
    public void ResetMercyMisses(string mercyStateIdentifier) => lootProgressionData.ResetMercyMisses(mercyStateIdentifier);
    public void SetMercyMisses(string mercyStateIdentifier, int misses) => lootProgressionData.SetMercyMisses(mercyStateIdentifier, misses);

    public void CheatSetMercyState(string mercyKey, int misses)
    {
        SetMercyMisses(mercyKey, misses);
        services.Server.Cheat_SetMercyState(mercyKey, misses);
    }
}
