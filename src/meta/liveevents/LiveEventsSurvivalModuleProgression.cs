/*
 * Runs the survival battles of live events and keeps their results. StartBattle spends a token,
 * stores the lineup and registers the battle before it asks the server; CompleteBattle works out
 * the loot, reports the battle and then updates experience, shield and high score. The lasting
 * state, including boosts, lies in the event's SurvivalEventModuleData, which is looked up through
 * GetModule whenever it is needed. Init has to supply the units before battles are started or
 * heroes are listed.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed class LiveEventsSurvivalModuleProgression(
    MetaServices services, IBattleReconciliationProgression battleReconciliationProgression, ILiveEventsProgression liveEventsProgression,
    IBattlePassProgression battlePassProgression, ITrackerProgression trackerProgression, BattleSetsConfigDto? battleSetsConfig,
    ILiveEventsStaminaProgression liveEventsStaminaProgression, ILootProgression lootProgression) : ILiveEventsSurvivalModuleProgression
{
    private const int StaminaCostPerBattle = 1;
    /// <summary>
    /// Used by GetTestBattleSet when it is called without an id.
    /// </summary>
    private const string TestBattleSetId = "survival_test";

    private BattleSetsConfigDto? _battleSetsConfig = battleSetsConfig;
    /// <summary>
    /// Null until Init has run. Starting a battle, granting experience, the hero lists and the
    /// shield info all depend on it.
    /// </summary>
    private IUnitProgression _unitProgression = null!;

    /// <summary>
    /// Raised after saving, so listeners can already read the new high score. The number is the
    /// score of this battle, not the best one.
    /// </summary>
    public event Action<LiveEventId, int>? OnCompleteBattle;

    /// <summary>Sets the units, which are made later.</summary>
    public void Init(IUnitProgression unitProgression) => _unitProgression = unitProgression;
    public void UpdateConfig(BattleSetsConfigDto? battleSetsConfig) => _battleSetsConfig = battleSetsConfig;

    // Battles

    public BattleSetConfigDto? GetCurrentBattleSet(LiveEventId liveEventId) =>
        GetSurvivalConfig(liveEventId)?.battleSetId is { } battleSetId ? GetTestBattleSet(battleSetId) : null;
    /// <summary>
    /// Takes the first config listed under the id. No config, an unknown id and an empty list all
    /// give null.
    /// </summary>
    public BattleSetConfigDto? GetTestBattleSet(string? battleSetId) => _battleSetsConfig?.GetValueOrDefault(battleSetId ?? TestBattleSetId)?.FirstOrDefault();
    /// <summary>
    /// Each featured hero has a lineup of its own, so changing the hero does not overwrite the
    /// lineup made for another.
    /// </summary>
    public string GetLineupKey(string? featuredHero) => $"{UnitsDto.SURVIVAL_LINEUP_KEY}_{featuredHero}";

    public void StartBattle(LiveEventId? liveEventId, TempBattleData tempBattleData, Action<bool> callback)
    {
        // Both early exits answer false before a token is spent or a battle is registered.
        if (liveEventId is not { } id)
        {
            callback(false);
            return;
        }
        if (GetSurvivalConfig(id) is not { } config)
        {
            services.Logger.Log(
                "start survival battle: could not get survival config for live event in _components", LogTopic.Survival, LogLevel.Error, StackDict.New("liveEventId", id));
            callback(false);
            return;
        }
        // Kept in a local so that the answer below corrects the same object from which the token
        // was spent.
        IAbstractStaminaProgression? stamina = GetStaminaProgression(id);
        stamina?.Spend(StaminaCostPerBattle);
        _unitProgression.SetBattleLineupLocally(GetLineupKey(config.featuredHeroId), [.. (tempBattleData.Units ?? []).Select(hero => hero.heroId!)]);
        // The battle stays registered until CompleteBattle either aborts it or clears the data.
        battleReconciliationProgression.StartBattle(tempBattleData.BattleId, GameMode.Survival, id);
        // The token has been spent locally by now. If the answer brings a stamina state with a
        // readable time, its amount replaces the local count.
        services.Server.StartLiveEventSurvivalLocation(id, tempBattleData.BattleId, tempBattleData.Units, isOnlineOnly: true, (answer, error) =>
        {
            if (error != null)
            {
                services.Logger.Log(
                    "start survival battle: could not start survival battle", LogTopic.Survival, LogLevel.Error, StackDict.New("error", error, "liveEventId", id));
            }
            else if (answer?.stamina is { } state && state.lastUpdatedThreshold.ToTimeOrNull() is { } time) stamina?.SetEnergy(time, state.currentAmount);
            services.AnswerStart(error, callback);
        });
    }

    public LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, BattleSetConfigDto? battleSetConfigDto,
        List<int> completedWaves, WavesBattleState? wavesBattleState, List<SurvivalWaveTrackingData>? waveActions, List<SurvivalHeroTrackingData>? heroActions,
        SurvivalScoreBreakdownDto? scoreBreakdown)
    {
        // If the battle does not accept its end, nothing is rewarded, reported or saved, and
        // OnCompleteBattle is not raised.
        if (!end.Battle.End()) return LootResult.Empty();
        // Has to come before TakeReport, which is handed the quest changes, so that the progress
        // made in this battle travels with its own report.
        services.Quests.BattleEnded(GameMode.Survival, battleOutcome, wasLightningVictory: false, end.Statistics, null, wavesBattleState);
        LootResult result = LootResult.Empty();
        // A battle that was given up before the deployment is not reported. Progress of quests that waits to be sent goes with the next battle.
        if (hasSurrenderedBeforeDeployment) battleReconciliationProgression.AbortCurrentBattle();
        else
        {
            // Sorts the caller's list itself; the server gets the waves in this order.
            completedWaves.Sort();
            // The seed goes into the report together with the loot drawn from it. Another use of
            // services.Random between this line and the reward call would change the draws that
            // belong to the seed.
            int seed = services.Random.Renew();
            result = lootProgression.ProcessBattleRewardsLocally(
                GameMode.Survival, services.Random, GetMilestoneLoot(GetSurvivalConfig(liveEventId), battleSetConfigDto, completedWaves), hasLightningVictory: false,
                end.LootMultiplier, LootSource.Chest, null);
            services.Server.EndLiveEventSurvivalLocation(
                end.TakeReport(services.QuestChanges, trackerProgression, seed, result), liveEventId, completedWaves,
                waveActions?.ConvertAll(wave => new SurvivalWaveActionDto { action = (int)wave.ActionType, waveIndex = wave.WaveIndex, turnCount = wave.TurnIndex }) ?? [],
                heroActions?.ConvertAll(hero => new SurvivalHeroActionDto { action = (int)hero.ActionType, heroId = hero.HeroId, turnCount = hero.TurnIndex }) ?? [],
                scoreBreakdown);
            battleReconciliationProgression.ClearReconciliationData();
        }

        // From here on the steps also run after a surrender before the deployment.
        foreach (var (unitId, xp) in end.Xp)
        {
            // The featured hero can fight without being unlocked, as GetUnlockedUnits adds him in
            // any case. Experience for such a unit is dropped.
            if (_unitProgression.HasUnitUnlocked(unitId)) _unitProgression.GrantXpLocally(unitId, xp);
        }
        // Each battle counts as a victory for the battle pass, because none of them can be won for good.
        battlePassProgression.AddScorePointsForVictory(GameMode.Survival);
        int score = end.Statistics.GetHumanPlayerScore();
        // The event may be gone by the time the battle ends. Shield and high score are skipped
        // then, while listeners still get the score.
        if (GetModule(liveEventId) is { } module)
        {
            module.reinforcementShield += end.Statistics.GetHumanPlayerNewReinforcementShield();
            // A missing high score counts as 0, so a first battle with a score of 0 leaves it
            // null.
            if (score > (module.highScore ?? 0)) module.highScore = score;
        }
        Save();
        OnCompleteBattle?.Invoke(liveEventId, score);
        return result;
    }

    /// <summary>Adds the rewards for all medals that were reached, not only for the best.</summary>
    private static List<Loot> GetMilestoneLoot(SurvivalEventModuleData.SurvivalConfigDto? config, BattleSetConfigDto? battleSet, List<int> completedWaves)
    {
        List<Loot> loots = [];
        if (config == null) return loots;
        // Counts completed waves from index 0 up to the first gap: waves 0, 1, 2 and 4 give 3. A
        // medal set at 3 is then reached and one set at 4 is not.
        int wavesInARow = 0;
        while (completedWaves.Contains(wavesInARow)) wavesInARow++;
        AddMedal(LootSource.SurvivalMedalBronze, config.bronzeMedalWave, config.bronzeMedalReward);
        AddMedal(LootSource.SurvivalMedalSilver, config.silverMedalWave, config.silverMedalReward);
        AddMedal(LootSource.SurvivalMedalGold, config.goldMedalWave, config.goldMedalReward);
        AddMedal(LootSource.SurvivalMedalPlatinum, config.platinumMedalWave, config.platinumMedalReward);
        // Without a battle set the count is null, the comparison is false and the loop does not
        // run.
        for (int i = 0; i < battleSet?.waves.Count; i++)
        {
            // Unlike medals, a rarity upgrade needs its own wave and no unbroken row: in the
            // example above, wave 4 still counts here.
            if (battleSet.waves[i].rarityUpgradeOnCompletion is not { } rarity || !completedWaves.Contains(i)) continue;
            LootSource? source = rarity switch
            {
                Rarity.Uncommon => LootSource.SurvivalRarityUncommon,
                Rarity.Rare => LootSource.SurvivalRarityRare,
                Rarity.Epic => LootSource.SurvivalRarityEpic,
                Rarity.Legendary => LootSource.SurvivalRarityLegendary,
                _ => null,
            };
            // A rarity without a loot source or without a configured milestone adds nothing.
            if (source != null && config.rarityCapMilestones?.GetValueOrDefault(rarity) is { } reward) loots.Add(new(source.Value, reward));
        }
        return loots;

        void AddMedal(LootSource source, int wave, string? reward)
        {
            if (wavesInARow >= wave && !string.IsNullOrEmpty(reward)) loots.Add(new(source, reward));
        }
    }

    // Heroes

    public List<IUnitModel> GetUnlockedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig)
    {
        // The featured hero is taken out first and then added at the end, so he appears once
        // whether or not the player owns him.
        List<IUnitModel> units = _unitProgression.GetUnlockedUnits().FindAll(unit => unit.Id != survivalConfig.featuredHeroId);
        if (survivalConfig.featuredHeroId is { } featuredHeroId) units.Add(_unitProgression.GetUnit(featuredHeroId));
        return units;
    }

    /// <summary>
    /// Comparing with true makes a missing faction list forbid nobody. The featured hero is
    /// filtered like the others.
    /// </summary>
    public List<IUnitModel> GetAllowedUnits(SurvivalEventModuleData.SurvivalConfigDto survivalConfig, BattleSetConfigDto battleSet) =>
        GetUnlockedUnits(survivalConfig).FindAll(unit => !unit.IsMachineOfWar() && battleSet.disallowedFactions?.Contains(unit.GetProperties().FactionId!) != true);

    // The event

    public SurvivalEventModuleData.SurvivalConfigDto? GetSurvivalConfig(LiveEventId liveEventId) => GetModule(liveEventId)?.survivalConfig;
    public int? GetHighscore(LiveEventId liveEventId) => GetModule(liveEventId)?.highScore;
    public int? GetReinforcementShield(LiveEventId liveEventId) => GetModule(liveEventId)?.reinforcementShield;
    public IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId) => liveEventsStaminaProgression.GetStaminaProgression(liveEventId);
    public Dictionary<Rarity, Dictionary<ItemStat, int>>? GetFeaturedHeroStatOverrides(LiveEventId liveEventId) =>
        GetSurvivalConfig(liveEventId)?.featuredHeroStatOverrides;

    public (int Count, int Percentage)? GetReinforcementShieldInfo(LiveEventId liveEventId)
    {
        if (GetReinforcementShield(liveEventId) is not { } shield
            || _unitProgression.GetAbilityConfig(nameof(TriggeredAbilityType.PowerUp_ReinforcementShield)) is not { } ability
            || !ability.TryGetNumberConstant(AbilityConstantType.shieldPct, out int percentage))
        {
            return null;
        }
        // Counts whole shields: a stored 50 at 20 percent gives 2, and the remaining 10 stay in
        // the module. A percentage of 0 gives a count of 0 instead of a division by zero.
        return (percentage == 0 ? 0 : shield / percentage, percentage);
    }

    // Boosts

    /// <summary>Adds one boost, whatever the reward's amount.</summary>
    public void ApplyBoost(Reward reward)
    {
        // A reward without an event id or without a matching module is logged and dropped. The
        // boost is added in memory; no save happens here.
        if (reward.LiveEventId is not { } liveEventId)
        {
            services.Logger.LogError(LogTopic.Survival, "Tried to apply survival boost reward {0} but no live event id was given", reward);
        }
        else if (GetModule(liveEventId) is not { } module)
        {
            services.Logger.LogError(
                LogTopic.Survival, "Tried to apply survival boost reward {0} but no matching live event survival module component data found", reward);
        }
        else AddBoost(module, reward.Id ?? "", 1);
    }

    public Dictionary<string, List<ISurvivalBoost>> GetBoosts(LiveEventId liveEventId)
    {
        // One test covers a missing event, module, boost table and entry; each of them gives an
        // empty dictionary. Otherwise each affected stat gets a boost with the same amount and
        // step.
        if (GetModule(liveEventId)?.boosts?.TryGetValue(ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS, out int amount) != true) return [];
        SurvivalBoostConfig config = GetBoostConfig(liveEventId);
        return new() { [ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS] = [.. config.Stats.Select(stat => new SurvivalBoostStatPct(stat, amount, config.PctStepIncrease))] };
    }

    /// <summary>
    /// Without a survival config the result has no stats and a step of 0, so callers need no null
    /// check.
    /// </summary>
    public SurvivalBoostConfig GetBoostConfig(LiveEventId liveEventId) =>
        GetSurvivalConfig(liveEventId) is { } config ? new(config.statBoostAffectedStats ?? [], config.statBoostPct) : new([], 0);

    public void CHEAT_ApplyBoost(LiveEventId liveEventId, string boostName, int amount)
    {
        // A negative amount takes boosts away, but not below zero: with 2 boosts, -2 is carried
        // out and -3 is ignored.
        if (GetModule(liveEventId) is not { } module || (module.boosts?.GetValueOrDefault(boostName) ?? 0) + amount < 0) return;
        AddBoost(module, boostName, amount);
        Save();
        services.Server.Cheat_SurvivalBoost(liveEventId, boostName, amount);
    }

    private static void AddBoost(SurvivalEventModuleData module, string boostName, int amount)
    {
        // The table is made with the first boost, so null means that none has been added yet.
        module.boosts ??= [];
        module.boosts[boostName] = module.boosts.GetValueOrDefault(boostName) + amount;
    }

    /// <summary>
    /// Looked up at each call instead of being kept, because a full sync replaces the event objects
    /// and a stored module would go stale.
    /// </summary>
    private SurvivalEventModuleData? GetModule(LiveEventId liveEventId) => liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<SurvivalEventModuleData>();
    private void Save() => services.Save.Save(UserProgressionSaveType.All);
}
