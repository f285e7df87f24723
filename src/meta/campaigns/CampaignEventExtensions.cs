/*
 * Picks the battles, saved states, points and medal rewards of one difficulty out of a campaign
 * event's data. Configured battles are found by their position in the list, while saved states are
 * searched by the index stored in them, because only started battles have one. Most getters pass a
 * missing campaign on as null, so callers can chain them without checks. Medals are turned into
 * levels 0 to 3, so that an old and a new medal can be compared as numbers.
 */
namespace KalnMeta;

/// <summary>Finds battles in the data of a campaign event, and tells what they open and give.</summary>
public static class CampaignEventExtensions
{
    /// <summary>
    /// The fallback covers the whole switch, so a missing campaign, a missing id and an unknown
    /// difficulty all give an empty string and never null.
    /// </summary>
    public static string GetBattlesCampaignId(this SelectedCampaignEventDataDto? dto, CampaignEventDifficultyMode mode) => mode switch
    {
        CampaignEventDifficultyMode.Standard => dto?.selectedCampaignConfig?.standardCampaignId,
        CampaignEventDifficultyMode.Extremis => dto?.selectedCampaignConfig?.extremisCampaignId,
        _ => null,
    } ?? "";

    /// <summary>
    /// Hands out the configuration's own list, in which a battle's position is its node index;
    /// reordering it would make saved states point at other battles.
    /// </summary>
    public static List<CampaignNodeDto>? GetBattleNodes(this SelectedCampaignEventDataDto? dto, CampaignEventDifficultyMode mode) => mode switch
    {
        CampaignEventDifficultyMode.Standard => dto?.selectedCampaignConfig?.standardBattles,
        CampaignEventDifficultyMode.Extremis => dto?.selectedCampaignConfig?.extremisBattles,
        _ => null,
    };

    public static CampaignNodeDto? GetBattleNode(this SelectedCampaignEventDataDto? dto, CampaignEventBattleLocation location) =>
        dto.GetBattleNode(location.NodeIndex, location.DifficultyMode);
    /// <summary>
    /// An index outside the list, negative ones included, gives null instead of an exception.
    /// </summary>
    public static CampaignNodeDto? GetBattleNode(this SelectedCampaignEventDataDto? dto, int nodeIndex, CampaignEventDifficultyMode mode) =>
        dto.GetBattleNodes(mode)?.ElementAtOrDefault(nodeIndex);

    /// <summary>
    /// This is the list inside the event's state, so entries added or removed by a caller change
    /// the player's progress. It can be null until CreateBattleStates has run.
    /// </summary>
    public static List<CampaignEventBattleStateDto>? GetBattleStates(this SelectedCampaignEventDataDto? dto, CampaignEventDifficultyMode mode) => mode switch
    {
        CampaignEventDifficultyMode.Standard => dto?.selectedCampaignState?.standardBattles,
        CampaignEventDifficultyMode.Extremis => dto?.selectedCampaignState?.extremisBattles,
        _ => null,
    };

    /// <returns>Null for a battle that was never started.</returns>
    public static CampaignEventBattleStateDto? GetBattleState(this SelectedCampaignEventDataDto? dto, CampaignEventBattleLocation location) =>
        dto.GetBattleState(location.NodeIndex, location.DifficultyMode);

    /// <inheritdoc cref="GetBattleState(SelectedCampaignEventDataDto?, CampaignEventBattleLocation)"/>
    public static CampaignEventBattleStateDto? GetBattleState(this SelectedCampaignEventDataDto? dto, int nodeIndex, CampaignEventDifficultyMode mode) =>
        dto.GetBattleStates(mode)?.Find(state => state.campaignNodeIndex == nodeIndex);

    /// <summary>Makes a new list of battle states, in place of the old one.</summary>
    public static List<CampaignEventBattleStateDto>? CreateBattleStates(this SelectedCampaignEventDataDto dto, CampaignEventDifficultyMode mode) => mode switch
    {
        CampaignEventDifficultyMode.Standard => (dto.selectedCampaignState ??= new()).standardBattles = [],
        CampaignEventDifficultyMode.Extremis => (dto.selectedCampaignState ??= new()).extremisBattles = [],
        _ => null,
    };

    /// <summary>
    /// Stars alone are not enough: a battle that is locked does not count as beaten, whatever its
    /// stars.
    /// </summary>
    public static bool WasBeaten(this CampaignEventBattleStateData battle) => battle is { Stars: >= 1, IsUnlocked: true };

    /// <summary>The locked battles for which more stars in the given battle are needed.</summary>
    /// <param name="battles">All battles of one difficulty, by their ids.</param>
    public static Dictionary<string, CampaignEventBattleData> GetUnlockableBattles(this Dictionary<string, CampaignEventBattleData> battles, string givenBattleId)
    {
        // Without the given battle there are no stars to compare with, so an unknown id opens
        // nothing.
        if (!battles.TryGetValue(givenBattleId, out CampaignEventBattleData? given)) return [];
        // With 2 stars in battle 4, a locked battle that asks for 3 stars there is listed, since 3
        // > 2; one that asks for 2 is not. One matching criterion is enough, so a listed battle
        // may still have other demands.
        return battles.Where(battle => !battle.Value.State.IsUnlocked && battle.Value.Config.UnlockCriteria.Exists(
            criteria => criteria.BattleIndex == given.Config.Location.NodeIndex && criteria.Stars > given.State.Stars)).ToDictionary();
    }

    /// <summary>
    /// The null check is the first arm, so a missing configuration gives null for any mode; an
    /// unknown mode throws only when there is a configuration to choose from.
    /// </summary>
    public static CampaignEventsProgressPointsConfigEntryDto? GetPointsConfigEntry(
        this CampaignEventsProgressPointsConfigDto? progressPointsConfigDto, CampaignEventDifficultyMode mode, bool isChallengeLevel) => mode switch
    {
        _ when progressPointsConfigDto == null => null,
        CampaignEventDifficultyMode.Standard => isChallengeLevel ? progressPointsConfigDto.standardChallenge : progressPointsConfigDto.standardNormal,
        CampaignEventDifficultyMode.Extremis => isChallengeLevel ? progressPointsConfigDto.extremisChallenge : progressPointsConfigDto.extremisNormal,
        _ => throw new ArgumentOutOfRangeException(nameof(mode), mode, null),
    };

    /// <summary>
    /// Must stay the exact inverse of GetCampaignEventMedalFromMasteryLevel. The numbers rise with
    /// the worth of the medal, and callers compare them and store the greater one.
    /// </summary>
    public static int GetMasteryLevelFromCampaignEventMedal(Medal? medal) => medal switch
    {
        null => 0,
        Medal.Bronze => 1,
        Medal.Silver => 2,
        Medal.Gold => 3,
        _ => throw new ArgumentOutOfRangeException(nameof(medal), medal, null),
    };

    /// <summary>
    /// Accepts just 0 to 3. A level out of this range throws, so it cannot pass for "no medal".
    /// </summary>
    public static Medal? GetCampaignEventMedalFromMasteryLevel(int masteryLevel) => masteryLevel switch
    {
        0 => null,
        1 => Medal.Bronze,
        2 => Medal.Silver,
        3 => Medal.Gold,
        _ => throw new ArgumentOutOfRangeException(nameof(masteryLevel), masteryLevel, null),
    };

    /// <summary>Adds the rewards for medals that are new; each is given once.</summary>
    public static void AddRewardedMasteryRewards(this CampaignEventMasteryLootDto? rewardConfig, List<Loot> loots, int newMastery, int previousMastery)
    {
        // The levels 1 to 3 here have to match those of GetMasteryLevelFromCampaignEventMedal.
        Add(1, LootSource.CampaignEventMedalBronze, rewardConfig?.bronzeMedal);
        Add(2, LootSource.CampaignEventMedalSilver, rewardConfig?.silverMedal);
        Add(3, LootSource.CampaignEventMedalGold, rewardConfig?.goldMedal);

        void Add(int mastery, LootSource source, string? table)
        {
            // Each level that was crossed pays out, not just the highest: going from 1 to 3 adds
            // silver and gold, going from 3 to 3 adds nothing. A missing reward configuration
            // arrives here as a null table and is skipped.
            if (previousMastery < mastery && newMastery >= mastery && !string.IsNullOrEmpty(table)) loots.Add(new(source, table));
        }
    }

    /// <summary>
    /// Pretends that gold is won now, so the result is what lies between the current medal and
    /// level 3: at level 2 only the gold reward is left.
    /// </summary>
    public static void AddPossibleMasteryRewardsLeft(this CampaignEventMasteryLootDto? rewardConfig, List<Loot> loots, int currentMastery) =>
        rewardConfig.AddRewardedMasteryRewards(loots, 3, currentMastery);
}
