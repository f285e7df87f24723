using KalnBattle;

namespace KalnMeta;

/// <summary>Survival battles of live events.</summary>
public interface ILiveEventsSurvivalModuleProgression
{
    /// <summary>Raised after each battle with its own score, even when there was a better one.</summary>
    event Action<LiveEventId, int>? OnCompleteBattle;

    BattleSetConfigDto? GetCurrentBattleSet(LiveEventId liveEventId);

    /// <param name="battleSetId">None for the one made for tests.</param>
    BattleSetConfigDto? GetTestBattleSet(string? battleSetId);

    /// <summary>The caller has made sure that there is a battle token.</summary>
    /// <param name="callback">Hears whether the battle may begin.</param>
    void StartBattle(LiveEventId? liveEventId, TempBattleData tempBattleData, Action<bool> callback);

    /// <param name="completedWaves">Counted from 0, in any order.</param>
    LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, BattleSetConfigDto? battleSetConfigDto,
        List<int> completedWaves, WavesBattleState? wavesBattleState, List<SurvivalWaveTrackingData>? waveActions, List<SurvivalHeroTrackingData>? heroActions,
        SurvivalScoreBreakdownDto? scoreBreakdown);

    /// <summary>Those of <see cref="GetUnlockedUnits"/> that may take part.</summary>
    List<IUnitModel> GetAllowedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig, BattleSetConfigDto battleSet);

    /// <summary>The event's hero comes last, whether the player owns it or not.</summary>
    List<IUnitModel> GetUnlockedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig);
    SurvivalEventModuleData.SurvivalConfigDto? GetSurvivalConfig(LiveEventId liveEventId);

    /// <returns>None before the first battle.</returns>
    int? GetHighscore(LiveEventId liveEventId);
    int? GetReinforcementShield(LiveEventId liveEventId);

    /// <returns>How many shields there are, and what each is worth in percent.</returns>
    (int Count, int Percentage)? GetReinforcementShieldInfo(LiveEventId liveEventId);
    void ApplyBoost(Reward reward);

    /// <returns>Those that have an effect, by name.</returns>
    Dictionary<string, List<ISurvivalBoost>> GetBoosts(LiveEventId liveEventId);
    SurvivalBoostConfig GetBoostConfig(LiveEventId liveEventId);

    /// <returns>None for an event without such battles.</returns>
    IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId);
    string GetLineupKey(string? featuredHero);
    void CHEAT_ApplyBoost(LiveEventId liveEventId, string boostName, int amount);
    Dictionary<Rarity, Dictionary<ItemStat, int>>? GetFeaturedHeroStatOverrides(LiveEventId liveEventId);
}

/// <summary>What a boost does.</summary>
public interface ISurvivalBoost
{
    const string SURVIVAL_BOOST_NAME_STATS = "stats";
}

/// <param name="PctIncrease">For each of the amount.</param>
public sealed record SurvivalBoostStatPct(ItemStat Stat, int Amount, int PctIncrease) : ISurvivalBoost
{
    public int GetTotalIncrease() => Amount * PctIncrease;
}

public sealed record SurvivalBoostConfig(IReadOnlyList<ItemStat> Stats, int PctStepIncrease);

/// <summary>What happened to a wave.</summary>
public sealed record SurvivalWaveTrackingData(int WaveIndex, int TurnIndex, SurvivalWaveTrackingDataActionType ActionType);

/// <summary>What happened to a hero.</summary>
public sealed record SurvivalHeroTrackingData(string HeroId, int TurnIndex, SurvivalHeroTrackingDataActionType ActionType);
