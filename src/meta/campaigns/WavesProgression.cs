/*
 * Answers what the waves mode offers and how far the player has come in it. The configuration is a
 * tree of tracks, tiers, battles and waves addressed by zero-based indices, while the saved state
 * holds the current tier and battle of a track. Statuses arise from comparing an index with that
 * position, and the models and one-time rewards build on these statuses. Battle tokens and XP
 * levels are left to two helper progressions, which UpdateConfig keeps on the same configuration.
 * Battles and honours are handled in the other parts of the class.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class WavesProgression : ATrackProgression, IWavesProgression
{
    /// <summary>
    /// The saved state itself; the token and level helpers work on parts taken from it in the
    /// constructor.
    /// </summary>
    private readonly IWavesProgressionData _data;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IInboxProgression _inboxProgression;
    private readonly WavesBattleTokenProgression _battleTokenProgression;
    private readonly XpLevelWithChestProgression _levelWithChestProgression;
    /// <summary>
    /// Filled by UpdateConfig within the constructor and never null afterwards, as a missing
    /// configuration becomes an empty one.
    /// </summary>
    private WavesConfigDto _config = null!;
    private GlobalValuesDTO _globalValues = null!;

    public WavesProgression(
        IWavesProgressionData wavesProgressionData, BattleServices battleServices, MetaServices services, IFeatureUnlocker featureUnlocker,
        IInboxProgression inboxProgression, WavesConfigDto? wavesConfigDto, GlobalValuesDTO globalValuesDto)
        : base(nameof(WavesProgression), LogTopic.Waves, GameMode.Waves, battleServices, services)
    {
        (_data, _featureUnlocker, _inboxProgression) = (wavesProgressionData, featureUnlocker, inboxProgression);
        _battleTokenProgression = new(wavesProgressionData.GetWavesBattleTokenProgressionData(), globalValuesDto, services.Quests, services.Logger);
        // HandleOnClaimPendingLevelUp is passed as a callback, through which a claimed level
        // reaches the server.
        _levelWithChestProgression = new(
            wavesProgressionData.GetXpLevelWithChestProgressionData(), services, LogTopic.Waves, battleServices.Products, HandleOnClaimPendingLevelUp);
        // Must come after both helpers are built, because it passes the configuration on to them.
        UpdateConfig(wavesConfigDto, globalValuesDto);
    }

    /// <param name="wavesConfig">The configuration; null for a mode without tracks.</param>
    public void UpdateConfig(WavesConfigDto? wavesConfig, GlobalValuesDTO globalValuesDto)
    {
        (_config, _globalValues) = (wavesConfig ?? new(), globalValuesDto);
        _battleTokenProgression.UpdateConfig(globalValuesDto);
        _levelWithChestProgression.UpdateConfig(_config.levels);
    }

    /// <summary>Begins anew after the saved state was reset.</summary>
    public void Reset() => _battleTokenProgression.SetStartStateToNow();

    // The configuration

    protected override int TrackCount => _config.tracks.Count;
    /// <summary>
    /// Does not check the index itself; GetHeroes asks HasTrack first.
    /// </summary>
    protected override string? GetAllowedGrandAlliance(int trackIndex) => _config.tracks[trackIndex].allowedGrandAlliance;
    protected override IEnumerable<WaveConfigDto> GetAllWaves() =>
        from track in _config.tracks from tier in track.tiers from battle in tier.battles from wave in battle.waves select wave;

    /// <summary>
    /// The lookups build on each other, from tier to battle to wave, and check each index before
    /// using it. A failed check at any level gives null, which callers turn into a locked model, 0
    /// or an empty list.
    /// </summary>
    private WaveTierConfigDto? GetTierConfig(int track, int tier) => HasTrack(track) && HasIndex("Tier", tier, _config.tracks[track].tiers.Count) ? _config.tracks[track].tiers[tier] : null;
    private WaveBattleConfigDto? GetBattleConfig(int track, int tier, int battle) =>
        GetTierConfig(track, tier) is { } config && HasIndex("Battle", battle, config.battles.Count) ? config.battles[battle] : null;
    private WaveConfigDto? GetWaveConfig(int track, int tier, int battle, int wave) =>
        GetBattleConfig(track, tier, battle) is { } config && HasIndex("Wave", wave, config.waves.Count) ? config.waves[wave] : null;

    public WavesConfigDto GetConfig() => _config;
    public string? GetFeaturedHeroId() => _config.featuredHeroId;
    public int GetNumberOfTracks() => TrackCount;
    public int GetNumberOfTiers(int trackIndex) => HasTrack(trackIndex) ? _config.tracks[trackIndex].tiers.Count : 0;
    /// <summary>
    /// An unknown tier requires 0 power. Callers that need to tell it from a tier without a
    /// requirement have to look at the status.
    /// </summary>
    public int GetMinHeroPowerRequiredToPlayTier(int trackIndex, int tierIndex) => GetTierConfig(trackIndex, tierIndex)?.minHeroPower ?? 0;
    /// <summary>
    /// One global number for all tiers; it comes from the global values, not from the waves
    /// configuration.
    /// </summary>
    public int GetRequiredUnitAmountToPlayTier() => _globalValues.wavesMinUnitAmount;

    /// <summary>
    /// Yields the indices in playing order. One track with one tier and two battles of two waves
    /// gives (0,0,0,0), (0,0,0,1), (0,0,1,0) and (0,0,1,1).
    /// </summary>
    public IEnumerable<(int trackIndex, int tierIndex, int battleIndex, int waveIndex)> IterateOverAllIndices() =>
        from track in _config.tracks.Index()
        from tier in track.Item.tiers.Index()
        from battle in tier.Item.battles.Index()
        from wave in Enumerable.Range(0, battle.Item.waves.Count)
        select (track.Index, tier.Index, battle.Index, wave);

    // How far the player is

    public WaveStatus GetTierWaveStatus(int trackIndex, int tierIndex) => GetTierConfig(trackIndex, tierIndex) == null ? WaveStatus.Locked
        : GetStatus(tierIndex.CompareTo(_data.GetCurrentTierIndex(trackIndex)), IsLastTier(trackIndex, tierIndex));

    /// <summary>
    /// The tier decides first, and the battle counts only within the current tier. With the player
    /// at tier 1, battle 2: tier 0, battle 4 is completed, tier 1, battle 2 is open, and tier 1,
    /// battle 3 is locked. The indices must exist in the configuration, so callers look the battle
    /// up first.
    /// </summary>
    private WaveStatus GetBattleStatus(int track, int tier, int battle)
    {
        int place = tier.CompareTo(_data.GetCurrentTierIndex(track));
        if (place == 0) place = battle.CompareTo(_data.GetCurrentBattleIndex(track));
        // Only the very last battle of the track can be repeated; earlier battles of the last tier
        // become Completed once passed.
        return GetStatus(place, IsLastTier(track, tier) && battle == _config.tracks[track].tiers[tier].battles.Count - 1);
    }

    /// <param name="place">The battle's distance from the one that the player has reached; negative for earlier ones.</param>
    private static WaveStatus GetStatus(int place, bool isRepeatable) =>
        place > 0 ? WaveStatus.Locked : place == 0 ? WaveStatus.Open : isRepeatable ? WaveStatus.Repeatable : WaveStatus.Completed;

    /// <summary>
    /// The saved tier can equal the tier count once everything is won. The last tier then lies
    /// before the player's position and is shown as repeatable.
    /// </summary>
    private bool IsLastTier(int track, int tier) => tier == _config.tracks[track].tiers.Count - 1;
    public string GetGrandAllianceIdOfLastSelectedTrack() => GetGrandAllianceId(GetLastSelectedTrackIndex());

    public int GetLastSelectedTrackIndex() => _data.GetLastSelectedTrackIndex();

    public void SetLastSelectedTrack(int trackIndex)
    {
        // Choosing the same track again avoids a needless save.
        if (trackIndex == GetLastSelectedTrackIndex()) return;
        _data.SetLastSelectedTrack(trackIndex);
        Save();
    }

    public void CheatToState(int trackIndex, int tierIndex, int battleIndex)
    {
        _gameEventService.Cheat_ForwardWaves(trackIndex, tierIndex, battleIndex);
        _data.SetCurrentTier(trackIndex, tierIndex);
        _data.SetCurrentBattle(trackIndex, battleIndex);
        Save();
    }

    // Models

    public List<IWavesTierModel> GetTiers(int trackIndex) => trackIndex < 0 || trackIndex >= TrackCount
        ? ListPool<IWavesTierModel>.Get()
        : ListPool<IWavesTierModel>.Get(Enumerable.Range(0, _config.tracks[trackIndex].tiers.Count).Select(tier => GetTier(trackIndex, tier)));

    /// <summary>
    /// Never returns null: an unknown tier becomes a locked model with 0 power and no battles, so
    /// screens need no special case.
    /// </summary>
    public IWavesTierModel GetTier(int trackIndex, int tierIndex)
    {
        WaveTierConfigDto? config = GetTierConfig(trackIndex, tierIndex);
        return new WavesTierModel(
            tierIndex, config?.minHeroPower ?? 0, config?.unlockTeaserHeroId, config == null ? WaveStatus.Locked : GetTierWaveStatus(trackIndex, tierIndex),
            ListPool<IWavesBattleModel>.Get(Enumerable.Range(0, config?.battles.Count ?? 0).Select(battle => GetBattle(trackIndex, tierIndex, battle))));
    }

    public IWavesBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex)
    {
        // An unknown battle must leave here, because GetBattleStatus reads the configured tier
        // without checking it.
        if (GetBattleConfig(trackIndex, tierIndex, battleIndex) is not { } config) return new WavesBattleModel(battleIndex, WaveStatus.Locked, []);
        // Worked out once and reused for each wave, since the status decides whether one-time
        // rewards show as collected.
        WaveStatus status = GetBattleStatus(trackIndex, tierIndex, battleIndex);
        return new WavesBattleModel(battleIndex, status, ListPool<IWavesWaveModel>.Get(config.waves.Select((wave, i) => new WavesWaveModel(
            wave.round, ListPool<PossibleReward>.Get(GetRegularRewards(wave)), ListPool<OneTimeReward>.Get(GetOneTimeRewards(trackIndex, status, wave, i)),
            ListPool<WavesEnemyModel>.Get(GetEnemyIds(wave).Select(id => new WavesEnemyModel(id, _unitProgression.GetUnitOfAnyKind(id))))))));
    }

    /// <summary>
    /// An unknown wave gives an empty list, just like a wave without guaranteed rewards.
    /// </summary>
    public DisposableList<PossibleReward> GetRegularRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex) =>
        GetWaveConfig(trackIndex, tierIndex, battleIndex, waveIndex) is { } wave
            ? ListPool<PossibleReward>.GetDisposable(GetRegularRewards(wave))
            : ListPool<PossibleReward>.GetDisposable();

    /// <summary>
    /// GetBattleStatus runs only after the wave was found, so its indices are known to exist.
    /// </summary>
    public DisposableList<OneTimeReward> GetOneTimeRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex) =>
        GetWaveConfig(trackIndex, tierIndex, battleIndex, waveIndex) is { } wave
            ? ListPool<OneTimeReward>.GetDisposable(GetOneTimeRewards(trackIndex, GetBattleStatus(trackIndex, tierIndex, battleIndex), wave, waveIndex))
            : ListPool<OneTimeReward>.GetDisposable();

    /// <summary>
    /// Missing rewards or a missing list of guaranteed ones both end in an empty sequence.
    /// </summary>
    private IEnumerable<PossibleReward> GetRegularRewards(WaveConfigDto wave) => wave.rewards?.guaranteed?.Select(Describe) ?? [];

    /// <summary>Collected rewards are only noted for the battle that the player has reached: in earlier ones all are collected, in later ones none.</summary>
    private IEnumerable<OneTimeReward> GetOneTimeRewards(int track, WaveStatus status, WaveConfigDto wave, int waveIndex)
    {
        // The saved marks are asked for by track and wave only, without a battle. Using them for
        // another battle would show the marks of the current one.
        bool isCollected = status switch
        {
            WaveStatus.Open => _data.HasCollectedOneTimeReward(track, waveIndex),
            WaveStatus.Locked => false,
            _ => true,
        };
        return wave.rewards?.oneTime?.Select(reward => new OneTimeReward(Describe(reward), isCollected)) ?? [];
    }

    /// <summary>
    /// Treats the reward as chest loot, without extra source data. The honours also use it to see
    /// whether a table has a probability.
    /// </summary>
    private PossibleReward Describe(string reward) => _lootProgression.CalculatePossibleReward(reward, LootSource.Chest, null, null);

    // Heroes

    public List<string> GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(int trackIndex, int tierIndex) => GetAllowedHeroes(trackIndex, tierIndex, hasEnoughPower: true);
    public List<string> GetUnitIdsOfHeroesWithoutEnoughPowerToPlayTier(int trackIndex, int tierIndex) => GetAllowedHeroes(trackIndex, tierIndex, hasEnoughPower: false);
    /// <summary>
    /// Depends on the track alone; power plays no part, so a weak hero of the wrong alliance is
    /// listed too.
    /// </summary>
    public List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(int trackIndex) => GetHeroes(trackIndex, isAllowed: false);
    /// <summary>
    /// Power equal to the requirement is enough: a hero with 100 may play a tier that asks for 100.
    /// </summary>
    public bool IsUnitWithEnoughPower(string unitId, int trackIndex, int tierIndex) =>
        _unitProgression.GetPowerForUnit(unitId) >= GetMinHeroPowerRequiredToPlayTier(trackIndex, tierIndex);

    /// <summary>
    /// With five heroes required, three strong enough give 2 missing, and seven give 0 rather than
    /// a negative number.
    /// </summary>
    public int GetMissingUnitAmountToPlayTier(int trackIndex, int tierIndex)
    {
        List<string> heroes = GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(trackIndex, tierIndex);
        int missing = Math.Max(0, GetRequiredUnitAmountToPlayTier() - heroes.Count);
        // The list comes from the pool and is used only here, so it is given back, but not before
        // its count has been read.
        ListPool<string>.Release(heroes);
        return missing;
    }

    private List<string> GetAllowedHeroes(int track, int tier, bool hasEnoughPower)
    {
        int power = GetMinHeroPowerRequiredToPlayTier(track, tier);
        List<string> heroes = GetHeroes(track, isAllowed: true);
        // The comparison with the power is made first, then checked against hasEnoughPower. For a
        // required 100 and true, a hero with 120 stays and one with 80 is removed; with false it
        // is the other way round. The list from GetHeroes is changed in place.
        heroes.RemoveAll(id => _unitProgression.GetPowerForUnit(id) >= power != hasEnoughPower);
        return heroes;
    }

    /// <summary>Leaves out heroes that the configuration does not know.</summary>
    private List<string> GetHeroes(int track, bool isAllowed)
    {
        // For an unknown track no hero counts as allowed, so isAllowed true gives an empty list
        // and false gives all eligible heroes with known properties.
        bool hasTrack = HasTrack(track);
        string? grandAlliance = hasTrack ? GetAllowedGrandAlliance(track) : null;
        return ListPool<string>.Get(GetEligibleHeroes().Where(
            id => _unitProgression.GetPropertiesForUnit(id) is { } properties && (hasTrack && properties.GrandAllianceId == grandAlliance) == isAllowed));
    }

    // Tokens and levels

    public IWavesBattleTokenProgression GetBattleTokenProgression() => _battleTokenProgression;
    public void CheatRefillBattleTokens() => _battleTokenProgression.Cheat_RefillStamina();

    /// <summary>
    /// This and the following level methods only pass on to the helper, which works on its own part
    /// of the saved state. XP never moves the player's tier or battle.
    /// </summary>
    public void AddXpLocally(int amount) => _levelWithChestProgression.AddXpLocally(amount);
    public int? GetXpNeededForLevelUp() => _levelWithChestProgression.GetXpNeededForLevelUp();
    public int GetXpOfCurrentLevel() => _levelWithChestProgression.GetXpOfCurrentLevel();
    public ChestId? GetChestIdForNextQuestLevelUp() => _levelWithChestProgression.GetChestIdForNextQuestLevelUp();
    public bool HasPendingLevelUp() => _levelWithChestProgression.HasPendingLevelUp();
    public Level GetCurrentLevel() => _levelWithChestProgression.GetCurrentLevel();
    public LootResult ClaimPendingLevelUp() => _levelWithChestProgression.ClaimPendingLevelUp();
    public bool HasNextLevel() => _levelWithChestProgression.HasNextLevel();
    public int GetAccumulatedXpNeededForLevel(Level level) => _levelWithChestProgression.GetAccumulatedXpNeededForLevel(level);
    public List<ChestId> GetRemainingChests() => _levelWithChestProgression.GetRemainingChests();

    /// <summary>
    /// Changes only the XP level, unlike the overload with three indices, which moves the player on
    /// a track. The local level is set first, then the server is told the same values.
    /// </summary>
    public void CheatToState(Level level, int accumulatedXp)
    {
        _levelWithChestProgression.CheatToState(level, accumulatedXp);
        _gameEventService.Cheat_WavesLevel(level, accumulatedXp);
    }

    /// <summary>
    /// Called by the level helper when a level is claimed. It sends the seed together with the
    /// quest changes gathered so far, so that the server gets both in one event.
    /// </summary>
    public void HandleOnClaimPendingLevelUp(int randomSeed) => _gameEventService.ClaimWavesLevelUp(randomSeed, _questEvents.ClaimQuestChanges());
}
