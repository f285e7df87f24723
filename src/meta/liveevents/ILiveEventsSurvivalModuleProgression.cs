using KalnBattle;

namespace KalnMeta;

/// <summary>Survival battles of live events.</summary>
public interface ILiveEventsSurvivalModuleProgression
{
    /// <summary>Raised after each battle with its score, even if an earlier one was better.</summary>
    event Action<LiveEventId, int>? OnCompleteBattle;

    BattleSetConfigDto? GetCurrentBattleSet(LiveEventId liveEventId);

    /// <param name="battleSetId">The id of the set; null for one that is made for tests.</param>
    BattleSetConfigDto? GetTestBattleSet(string? battleSetId);

    /// <summary>Starts a battle. The caller has to check that there is a battle token.</summary>
    /// <param name="callback">Is told whether the battle may begin.</param>
    void StartBattle(LiveEventId? liveEventId, TempBattleData tempBattleData, Action<bool> callback);

    /// <param name="completedWaves">The indexes of the defeated waves, in any order.</param>
    LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, BattleSetConfigDto? battleSetConfigDto,
        List<int> completedWaves, WavesBattleState? wavesBattleState, List<SurvivalWaveTrackingData>? waveActions, List<SurvivalHeroTrackingData>? heroActions,
        SurvivalScoreBreakdownDto? scoreBreakdown);

    /// <summary>The heroes from <see cref="GetUnlockedUnits"/> who may take part.</summary>
    List<IUnitModel> GetAllowedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig, BattleSetConfigDto battleSet);

    /// <summary>The player's heroes, with the event's hero at the end even if the player does not own him.</summary>
    List<IUnitModel> GetUnlockedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig);
    SurvivalEventModuleData.SurvivalConfigDto? GetSurvivalConfig(LiveEventId liveEventId);

    /// <returns>Null before the first battle.</returns>
    int? GetHighscore(LiveEventId liveEventId);
    int? GetReinforcementShield(LiveEventId liveEventId);

    /// <returns>The number of shields and what each is worth in percent.</returns>
    (int Count, int Percentage)? GetReinforcementShieldInfo(LiveEventId liveEventId);
    void ApplyBoost(Reward reward);

    /// <returns>The boosts that have an effect, by name.</returns>
    Dictionary<string, List<ISurvivalBoost>> GetBoosts(LiveEventId liveEventId);
    SurvivalBoostConfig GetBoostConfig(LiveEventId liveEventId);

    /// <returns>Null for an event without such battles.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);
    string GetLineupKey(string? featuredHero);
    void CHEAT_ApplyBoost(LiveEventId liveEventId, string boostName, int amount);
    Dictionary<Rarity, Dictionary<ItemStat, int>>? GetFeaturedHeroStatOverrides(LiveEventId liveEventId);
}

/// <summary>The effect of a boost.</summary>
public interface ISurvivalBoost
{
    const string SURVIVAL_BOOST_NAME_STATS = "stats";
}

/// <param name="PctIncrease">The increase for each owned boost, in percent.</param>
public sealed record SurvivalBoostStatPct(ItemStat Stat, int Amount, int PctIncrease) : ISurvivalBoost
{
    public int GetTotalIncrease() => Amount * PctIncrease;
}

public sealed record SurvivalBoostConfig(IReadOnlyList<ItemStat> Stats, int PctStepIncrease);

/// <summary>A wave that was called or defeated, and when.</summary>
public sealed record SurvivalWaveTrackingData(int WaveIndex, int TurnIndex, SurvivalWaveTrackingDataActionType ActionType);

/// <summary>A hero who came or fell, and when.</summary>
public sealed record SurvivalHeroTrackingData(string HeroId, int TurnIndex, SurvivalHeroTrackingDataActionType ActionType);
