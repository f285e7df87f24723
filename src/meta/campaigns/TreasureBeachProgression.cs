/*
 * Runs a mode whose tracks are made of tiers, and tiers of battles, where the damage of several
 * attempts adds up until an encounter is beaten. The saved data holds, for each track, the current
 * tier, the current battle and the damage dealt to it; the models are worked out from that
 * position and the configuration on each call. StartLocation takes the payment, registers the
 * battle for reconciliation and tells the server. CompleteLocation later books the damage, moves
 * the position through AddDamage, grants the rewards, saves, and then reports. It works on the
 * position stored at that moment, so the position must not be moved while a battle is running.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed class TreasureBeachProgression : ATrackProgression, ITreasureBeachProgression
{
    private readonly ITreasureBeachProgressionData _data;
    private readonly TreasureBeachBattleTokenProgression _battleTokenProgression;
    /// <summary>
    /// Never null: a missing configuration is replaced by an empty one, so TrackCount is then 0 and
    /// lookups find nothing.
    /// </summary>
    private TreasureBeachConfigDto _config;
    private GlobalValuesDTO _globalValues;

    /// <summary>
    /// The base constructor runs before these fields are set, so it must not call the overrides
    /// below that read _config.
    /// </summary>
    public TreasureBeachProgression(
        ITreasureBeachProgressionData treasureBeachProgressionData, BattleServices battleServices, MetaServices services, TreasureBeachConfigDto? configDto,
        GlobalValuesDTO globalValuesDto)
        : base(nameof(TreasureBeachProgression), LogTopic.TreasureBeach, GameMode.TreasureBeach, battleServices, services)
    {
        (_data, _config, _globalValues) = (treasureBeachProgressionData, configDto ?? new(), globalValuesDto);
        _battleTokenProgression = new(treasureBeachProgressionData.GetBattleTokenProgressionData(), _config, services.Quests, services.Logger);
    }

    /// <param name="configDto">The configuration; null for a mode without tracks.</param>
    public void UpdateConfig(TreasureBeachConfigDto? configDto, GlobalValuesDTO globalValuesDto)
    {
        (_config, _globalValues) = (configDto ?? new(), globalValuesDto);
        // The token progression was handed the earlier configuration object, so it has to be given
        // the new one too, or the two would work from different settings.
        _battleTokenProgression.UpdateConfig(_config);
    }

    /// <summary>Begins anew after the saved state was reset.</summary>
    public void Reset() => _battleTokenProgression.SetStartStateToNow();

    // The configuration

    protected override int TrackCount => _config.tracks.Count;
    /// <summary>
    /// Indexes the list directly, so the track must exist.
    /// </summary>
    protected override string? GetAllowedGrandAlliance(int trackIndex) => _config.tracks[trackIndex].allowedGrandAlliance;
    protected override IEnumerable<WaveConfigDto> GetAllWaves() =>
        from track in _config.tracks from tier in track.tiers from battle in tier.battles ?? [] from wave in battle.waves ?? [] select wave;

    /// <summary>
    /// Quiet lookup: an index that is negative or too large gives null. The search for neighbouring
    /// encounters relies on this when it asks for tier -1 or for the tier after the last.
    /// </summary>
    private TreasureBeachTierConfigDto? FindTier(int track, int tier) => _config.tracks.ElementAtOrDefault(track)?.tiers.ElementAtOrDefault(tier);

    /// <summary>
    /// Each check guards the indexing that follows it, so their order matters. A tier without a
    /// battle list counts as having 0 battles, which is why the list can't be null once the last
    /// check has passed.
    /// </summary>
    public TreasureBeachBattleConfigDto? GetBattleConfig(int trackIndex, int tierIndex, int battleIndex) =>
        HasTrack(trackIndex) && HasIndex("Tier", tierIndex, _config.tracks[trackIndex].tiers.Count)
        && _config.tracks[trackIndex].tiers[tierIndex].battles is var battles && HasIndex("Battle", battleIndex, battles?.Count ?? 0) ? battles![battleIndex] : null;

    /// <summary>
    /// Shows what the one-time tables may give, without rolling them; CompleteLocation does the
    /// rolling. Empty when the battle or its tables are missing.
    /// </summary>
    public List<PossibleReward> GetChestRewards(int trackIndex, int tierIndex, int battleIndex) =>
        GetBattleConfig(trackIndex, tierIndex, battleIndex)?.oneTimeRewards?.ConvertAll(table => _lootProgression.CalculatePossibleReward(table, LootSource.Base, null, null)) ?? [];

    /// <summary>
    /// Hands out the object in use, not a copy. Whoever keeps it still holds the old one after
    /// UpdateConfig.
    /// </summary>
    public TreasureBeachConfigDto GetConfig() => _config;
    public string? GetMetaTutorialId() => _config.metaTutorialId;
    public string? GetBattleTutorialId() => _config.battleTutorialId;
    public string GetFeaturedHeroId() => _config.featuredHeroId ?? "";
    public int GetRequiredUnitAmountToPlay() => _globalValues.minUnitsNeededForBattle;
    public string GetGrandAllianceIdOfLastSelectedTrack() => GetGrandAllianceId(GetLastSelectedTrackIndex());

    public int GetLastSelectedTrackIndex() => _data.GetLastSelectedTrackIndex();

    public void SetLastSelectedTrack(int trackIndex)
    {
        _data.SetLastSelectedTrack(trackIndex);
        Save();
    }

    public ITreasureBeachBattleTokenProgression GetBattleTokenProgression() => _battleTokenProgression;

    /// <summary>
    /// Stores the position as given, without checking it against the configuration and without
    /// granting rewards.
    /// </summary>
    public void CheatToState(int trackIndex, int tierIndex, int battleIndex, int damageDealt)
    {
        _data.SetCurrentTier(trackIndex, tierIndex);
        _data.SetCurrentBattle(trackIndex, battleIndex);
        _data.SetCurrentBattleDamageDealt(trackIndex, damageDealt);
        Save();
    }

    // Models

    public int GetCurrentTierIndex(int trackIndex) => _data.GetCurrentTierIndex(trackIndex);
    public int GetCurrentBattleIndex(int trackIndex) => _data.GetCurrentBattleIndex(trackIndex);
    /// <summary>
    /// Once the last tier is beaten, the current index lies one past the end, and this returns a
    /// model with the status NotConfigured instead of null.
    /// </summary>
    public ITreasureBeachTierModel GetCurrentTier(int trackIndex) => GetTier(trackIndex, GetCurrentTierIndex(trackIndex));
    public ITreasureBeachBattleModel GetCurrentBattle(int trackIndex) => GetBattle(trackIndex, GetCurrentTierIndex(trackIndex), GetCurrentBattleIndex(trackIndex));

    public List<ITreasureBeachTierModel> GetTiers(int trackIndex) => HasTrack(trackIndex)
        ? ListPool<ITreasureBeachTierModel>.Get(Enumerable.Range(0, _config.tracks[trackIndex].tiers.Count).Select(tier => GetTier(trackIndex, tier)))
        : ListPool<ITreasureBeachTierModel>.Get();

    /// <summary>
    /// The status compares tier indexes only. The model is a snapshot with all battles of the tier,
    /// so it has to be fetched again after a battle to show new progress.
    /// </summary>
    public ITreasureBeachTierModel GetTier(int trackIndex, int tierIndex) => FindTier(trackIndex, tierIndex) is not { } tier
        ? new TreasureBeachTierModel(tierIndex, TreasureBeachStatus.NotConfigured, null, [])
        : new TreasureBeachTierModel(
            tierIndex, GetStatus(tierIndex.CompareTo(GetCurrentTierIndex(trackIndex))), tier.unlockTeaserHeroId,
            ListPool<ITreasureBeachBattleModel>.Get(Enumerable.Range(0, tier.battles?.Count ?? 0).Select(battle => GetBattle(trackIndex, tierIndex, battle))));

    public ITreasureBeachBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex)
    {
        string grandAlliance = GetGrandAllianceId(trackIndex);
        if (FindTier(trackIndex, tierIndex) == null || GetBattleConfig(trackIndex, tierIndex, battleIndex) is not { } battle)
        {
            return new TreasureBeachBattleModel(battleIndex, tierIndex, trackIndex, TreasureBeachStatus.NotConfigured, [], 0, 0, 0, grandAlliance);
        }
        // The tier decides first, and the battle index counts only within the current tier. With
        // tier 1, battle 2 reached, battle 5 of tier 0 gives -1 (completed, full damage), battle 2
        // of tier 1 gives 0 (open, stored damage) and battle 3 of tier 1 gives 1 (locked, no
        // damage).
        int place = tierIndex.CompareTo(GetCurrentTierIndex(trackIndex));
        if (place == 0) place = battleIndex.CompareTo(GetCurrentBattleIndex(trackIndex));
        int damage = place < 0 ? battle.damageToNextEncounter : place == 0 ? _data.GetCurrentBattleDamageDealt(trackIndex) : 0;
        List<WaveConfigDto> waves = battle.waves ?? [];
        // An attempt has as many turns as the battle has waves.
        return new TreasureBeachBattleModel(
            battleIndex, tierIndex, trackIndex, GetStatus(place),
            ListPool<ITreasureBeachWaveModel>.Get(waves.Select(wave => new TreasureBeachWaveModel(wave.round, ListPool<TreasureBeachEnemyModel>.Get(
                GetEnemyIds(wave).Select(id => new TreasureBeachEnemyModel(id, _unitProgression.GetUnitOfAnyKind(id))))))),
            waves.Count, battle.damageToNextEncounter, damage, grandAlliance);
    }

    /// <summary>
    /// After the last battle of a tier comes battle 0 of the next one. Null after the last tier,
    /// and also when the next tier has no battles, as tiers are not skipped.
    /// </summary>
    public NullableRef<ITreasureBeachBattleModel> GetNextEncounter(int trackIndex, int tierIndex, int battleIndex) =>
        FindTier(trackIndex, tierIndex) is not { } tier ? NullableRef<ITreasureBeachBattleModel>.Null
        : battleIndex + 1 < tier.battles?.Count ? FindBattle(trackIndex, tierIndex, battleIndex + 1)
        : FindBattle(trackIndex, tierIndex + 1, 0);

    /// <summary>
    /// Before battle 0 comes the last battle of the tier before: if that has 3 battles, index 2.
    /// For the very first battle the count is 0 and the index -1, which finds nothing.
    /// </summary>
    public NullableRef<ITreasureBeachBattleModel> GetPreviousEncounter(int trackIndex, int tierIndex, int battleIndex) =>
        FindTier(trackIndex, tierIndex) == null ? NullableRef<ITreasureBeachBattleModel>.Null
        : battleIndex >= 1 ? FindBattle(trackIndex, tierIndex, battleIndex - 1)
        : FindBattle(trackIndex, tierIndex - 1, (FindTier(trackIndex, tierIndex - 1)?.battles?.Count ?? 0) - 1);

    /// <summary>
    /// The configuration is checked first because GetBattle returns a NotConfigured model, not
    /// null, for a missing battle.
    /// </summary>
    private NullableRef<ITreasureBeachBattleModel> FindBattle(int track, int tier, int battle) =>
        FindTier(track, tier)?.battles?.ElementAtOrDefault(battle) == null ? NullableRef<ITreasureBeachBattleModel>.Null : new(GetBattle(track, tier, battle));

    /// <param name="place">The battle's distance from the one that the player has reached; negative for earlier ones.</param>
    private static TreasureBeachStatus GetStatus(int place) => place < 0 ? TreasureBeachStatus.Completed : place == 0 ? TreasureBeachStatus.Open : TreasureBeachStatus.Locked;

    // Heroes

    public bool IsHeroAllowedToPlayTier(int trackIndex, string unitId, bool defaultValue) => _unitProgression.GetPropertiesForUnit(unitId) is { } properties
        ? !string.IsNullOrEmpty(properties.GrandAllianceId) && properties.GrandAllianceId == GetGrandAllianceId(trackIndex)
        : defaultValue;

    /// <summary>
    /// The default of false here and true in the next method keeps heroes without known properties
    /// out of both lists.
    /// </summary>
    public List<string> GetUnitIdsOfHeroesAllowedToPlayTier(int trackIndex) =>
        ListPool<string>.Get(GetEligibleHeroes().Where(id => IsHeroAllowedToPlayTier(trackIndex, id, false)));
    public List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(int trackIndex) =>
        ListPool<string>.Get(GetEligibleHeroes().Where(id => !IsHeroAllowedToPlayTier(trackIndex, id, true)));

    // Battles

    public void StartLocation(int trackIndex, List<string> lineupUnitIds, TempBattleData tempBattleData, Action<bool>? callback)
    {
        // Without heroes from the payment step nothing is registered or sent, and the caller gets
        // false. The lineup key is made for each track and lineup, ending in "2_0" for lineup 0 of
        // track 2.
        if (PayForBattle(_battleTokenProgression, $"{UnitsDto.TREASURE_BEACH_LINEUP_KEY}{trackIndex}_{tempBattleData.LineupIndex}", lineupUnitIds) is not { } heroes)
        {
            callback?.Invoke(false);
            return;
        }
        _battleReconciliationProgression.StartBattle(tempBattleData.BattleId, GameMode.TreasureBeach, null);
        _gameEventService.StartTreasureBeachLocation(trackIndex, heroes, tempBattleData.BattleId, error => _services.AnswerStart(error, callback));
    }

    public TreasureBeachEndResult CompleteLocation(
        BattleEnd end, int trackIndex, BattleOutcome battleOutcome, TreasureBeachBattleState battleState, WavesBattleState? wavesBattleState, bool maxTurnsReached,
        string? lootBreadcrumbs)
    {
        int tier = GetCurrentTierIndex(trackIndex), battle = GetCurrentBattleIndex(trackIndex);
        // A missing configuration is tested first, so in that case End is not called.
        if (GetBattleConfig(trackIndex, tier, battle) is not { } config || !end.Battle.End())
        {
            // The battle is removed, because the next start would otherwise report it as left.
            _battleReconciliationProgression.ClearReconciliationData();
            // Only the position is filled in; no damage, loot or quest progress is booked.
            return new() { TierIndex = tier, BattleIndex = battle };
        }
        // Enemies may end with more health than they began with; that does not reduce the damage.
        int damage = Math.Max(0, end.Enemies.Sum(enemy => enemy.startHP - enemy.remainingHP));
        // Added as long so that the sum can't overflow, then capped at what the encounter needs.
        // With 1000 needed, 900 before and 250 dealt, the total is 1000, and the progress left
        // goes from 100 to 0.
        int before = _data.GetCurrentBattleDamageDealt(trackIndex), total = (int)Math.Min((long)before + damage, config.damageToNextEncounter);
        // Setting Status has a side effect: AddDamage stores the damage and may move the position.
        // Below this point use tier, battle and config, since reading the current indexes again
        // could give the next encounter.
        TreasureBeachEndResult result = new()
        {
            TierIndex = tier, BattleIndex = battle, IsWon = battleOutcome == BattleOutcome.Win, fullProgress = config.damageToNextEncounter,
            progressAtStartOfBattle = config.damageToNextEncounter - before, progressAfterBattle = config.damageToNextEncounter - total,
            Status = AddDamage(trackIndex, tier, battle, total, config.damageToNextEncounter),
        };

        // Renewed before the rewards are worked out; the same seed goes into the report to the
        // server.
        int seed = _random.Renew();
        GrantXp(end.Xp);
        LootResult loot = _lootProgression.ProcessBattleRewardsLocally(
            GameMode.TreasureBeach, battleState.GroupedNpcLootRewards, LootSource.UnitLoot, false, end.LootMultiplier);
        if (result.IsWon) _battlePassProgression.AddScorePointsForVictory(GameMode.TreasureBeach);
        // These depend on the damage total, not on victory: a lost attempt that completes the
        // encounter still earns them, and a won one that leaves progress open does not.
        if (config.oneTimeRewards is { Count: > 0 } oneTime && result.Status != TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft)
        {
            // Added to the loot itself, so that both the result and the report contain them.
            loot.Rewards.AddRange(RollLoot(oneTime.ConvertAll(table => new Loot(LootSource.Base, table)), end.LootMultiplier).Rewards);
        }
        result.Rewards = loot.Rewards;
        _questEventHandler.BattleEnded(GameMode.TreasureBeach, battleOutcome, false, end.Statistics, trackIndex, wavesBattleState);
        Save();
        // The server gets the damage of this attempt alone and uncapped, 250 in the example above,
        // not the stored total.
        _gameEventService.CompleteTreasureBeachLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, loot, end.LootMultiplier), trackIndex, maxTurnsReached, ToServer(battleOutcome), battleState, damage,
            lootBreadcrumbs);
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    /// <summary>Adds damage to the encounter. Once there is enough, the next one begins.</summary>
    private TreasureBeachEndResult.TreasureBeachStatus AddDamage(int track, int tier, int battle, int total, int needed)
    {
        // The total already includes earlier attempts, so it replaces the stored value.
        _data.SetCurrentBattleDamageDealt(track, total);
        if (total < needed) return TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft;
        // The battle list exists here, because CompleteLocation found this battle in it.
        if (battle + 1 < _config.tracks[track].tiers[tier].battles!.Count)
        {
            _data.SetCurrentBattle(track, battle + 1);
            return TreasureBeachEndResult.TreasureBeachStatus.BattleCompleted;
        }
        // Also done after the last tier. The index then equals the number of tiers, so every tier
        // of the track counts as completed and CompleteLocation finds no battle to book.
        _data.SetCurrentTier(track, tier + 1);
        return TreasureBeachEndResult.TreasureBeachStatus.TierCompleted;
    }
}
