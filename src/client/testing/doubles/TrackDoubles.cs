/*
 * Supplies progress data for machines of war, waves and treasure beach events. Numbers that stay
 * the same are in methods and constants, while fields hold what a scene may change, such as tiers
 * and xp. An operation with neither is refused, returns null or does nothing, depending on the
 * attributes of its class. The waves and treasure beach doubles also hand out the matching token
 * doubles. Both start without tiers, so a scene sets _GetTiers before a page needs one.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The star does not cover property accessors, which the lookup exempts from refusal.
/// </summary>
[Refuses(RefusesAttribute.All)]
public class TestMachinesOfWarEventProgression : TestDouble<IMachinesOfWarEventProgression>
{
    public int GetMinUnitsOfGrandAllianceNeeded() => 3;
    public bool ShouldShowUpdatedEventInfoPopup(string _) => false;
}

/// <summary>
/// Refused names are checked before these, so a name in both lists would throw and not return null.
/// </summary>
[AnswersNone("GetBattle CompleteLocation GetRemainingChests")]
[Refuses("GetConfig HasNextLevel GetAccumulatedXpNeededForLevel GetTrackIndexForFactionTrait")]
public class TestWavesProgression : TestDouble<IWavesProgression>
{
    private const int Tracks = 3, Tiers = 15, Battles = 3, Waves = 7;

    public Func<List<IWavesTierModel>> _GetTiers = () => [];
    /// <summary>
    /// The 25 xp reached and the 75 missing add up to the 100 needed; a scene that changes one has
    /// to adjust the others to keep that sum. The lookup reads a field on each call, so a change
    /// shows at once.
    /// </summary>
    public int _GetXpNeededForLevelUp = 100, _GetXpMissingForLevelUp = 75, _GetXpOfCurrentLevel = 25, _GetXpGainedFromLastCompletedLocation = 20;
    public bool _HasPendingLevelUp;
    public Level _GetCurrentLevel = new(3);
    public Func<LootResult> _ClaimPendingLevelUp = LootResult.Empty;
    public Func<bool> _HasUnclaimedRewardsOfHonorYourHeroes = () => true;
    public Func<List<IUnitModel>> _GetLineupForHonorYourHeroes = () => [];
    public Action<IUnitModel?, Action<IDelayedRewardsResponseResult>?>? _ClaimRewardsOfHonorYourHeroes;
    public Func<IUnitModel, List<PossibleReward>> _CalculatePossibleRewardsOfHonorYourHeroes = _ => [];
    /// <summary>
    /// Kept in a field, so repeated calls of GetBattleTokenProgression return the same object.
    /// </summary>
    public TestWavesBattleTokenProgression _testWavesBattleTokenProgression = New<TestWavesBattleTokenProgression>();
    /// <summary>
    /// While this is null, there is no chest id for the next level and no featured hero.
    /// </summary>
    public BaseTest? _test;

    public void SetTest(BaseTest test) => _test = test;

    public IWavesBattleTokenProgression GetBattleTokenProgression() => _testWavesBattleTokenProgression.Object;
    /// <summary>
    /// Drops the track index. The lookup alone would pass that first argument to a delegate that
    /// expects the unit.
    /// </summary>
    public List<PossibleReward> CalculatePossibleRewardsOfHonorYourHeroes(int trackIndex, IUnitModel unit) => _CalculatePossibleRewardsOfHonorYourHeroes(unit);
    public void ClearXpGainedFromLastCompletedLocation() => _GetXpGainedFromLastCompletedLocation = 0;
    public ChestId? GetChestIdForNextQuestLevelUp() => _test == null ? null : new ChestId(_test.SomeRandomChestIdWithValidChestType());
    public string? GetFeaturedHeroId() => _test?.SomeRandomUnits(1)[0].Id;
    public int GetNumberOfTracks() => Tracks;
    public int GetNumberOfTiers(int _) => Tiers;
    public int GetRequiredUnitAmountToPlayTier() => 5;
    /// <summary>
    /// With 5 units required, 4 missing means that one is ready.
    /// </summary>
    public int GetMissingUnitAmountToPlayTier() => 4;
    public WaveStatus GetTierWaveStatus() => WaveStatus.Locked;
    public void CheatToState(Level level, int accumulatedXp) => throw new NotImplementedException();

    // The callers return these lists to their pool.
    public List<string> GetUnitIdsOfHeroesWithEnoughPowerToPlayTier() => ListPool<string>.Get();
    /// <summary>
    /// Each call takes a list of its own; a shared one could be reused from the pool while another
    /// page still reads it.
    /// </summary>
    public List<string> GetUnitIdsOfHeroesWithoutEnoughPowerToPlayTier() => ListPool<string>.Get();
    public List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier() => ListPool<string>.Get();
    public DisposableList<PossibleReward> GetRegularRewards() => ListPool<PossibleReward>.GetDisposable();
    public DisposableList<OneTimeReward> GetOneTimeRewards() => ListPool<OneTimeReward>.GetDisposable();

    /// <summary>
    /// The wave changes fastest: the eighth result is (0, 0, 1, 0) and the last is (2, 14, 2, 6),
    /// which makes 3 * 15 * 3 * 7 = 945 in all. The indices come from the constants and not from
    /// _GetTiers.
    /// </summary>
    public IEnumerable<(int trackIndex, int tierIndex, int battleIndex, int waveIndex)> IterateOverAllIndices()
    {
        for (var track = 0; track < Tracks; track++)
            for (var tier = 0; tier < Tiers; tier++)
                for (var battle = 0; battle < Battles; battle++)
                    for (var wave = 0; wave < Waves; wave++) yield return (track, tier, battle, wave);
    }
}

[Refuses("GetConfig GetBattleConfig StartLocation CompleteLocation CheatToState")]
public class TestTreasureBeachProgression : TestDouble<ITreasureBeachProgression>
{
    /// <summary>The heroes of each track's alliance.</summary>
    private static readonly string[][] _heroes =
    [
        ["sarmaAlmoric", "sarmaEliminatorSgt", "sarmaTalvecorSgt", "sarmaApothecary", "sarmaVessant"], ["skorrWarden", "skorrDestroyer", "skorrKrawlik", "skorrFulgurax", "skorrOverlord"],
        ["vethruQuellor", "vethruCorruskar", "vethruSkelmoth", "vethruMorbicant", "vethruRancivor"],
    ];

    /// <summary>The indices of the alliances that may not play a track.</summary>
    private static readonly int[][] _others = [[2, 1], [0, 2], [1, 0]];

    /// <summary>
    /// Set without a range check, so an index that GrandAlliances lacks fails only when the
    /// alliance id is read.
    /// </summary>
    public int _lastTrack;
    /// <summary>
    /// With the empty default, GetTier and the methods built on it throw. The delegate runs on each
    /// call, so it must return stored models if a scene needs the same objects again.
    /// </summary>
    public Func<int, List<ITreasureBeachTierModel>> _GetTiers = _ => [];

    public ITreasureBeachTierModel GetTier(int trackIndex, int tierIndex) => _GetTiers(trackIndex)[tierIndex];
    public ITreasureBeachTierModel GetCurrentTier(int trackIndex) => GetTier(trackIndex, 0);
    public ITreasureBeachBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex) => GetTier(trackIndex, tierIndex).Battles[battleIndex];
    public ITreasureBeachBattleModel GetCurrentBattle(int trackIndex) => GetBattle(trackIndex, 0, 0);
    /// <summary>
    /// The ids are copied into a new list, so a caller can sort or change it without touching the
    /// shared array.
    /// </summary>
    public List<string> GetUnitIdsOfHeroesAllowedToPlayTier(int trackIndex) => [.. _heroes[trackIndex]];
    /// <summary>
    /// Track 0 has the others 2 and 1, so the five heroes of row 2 come first and then the five of
    /// row 1.
    /// </summary>
    public List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(int trackIndex) => [.. _others[trackIndex].SelectMany(it => _heroes[it])];
    public string GetGrandAllianceId(int trackIndex) => GrandAlliance.GrandAlliances[trackIndex];
    public string GetGrandAllianceIdOfLastSelectedTrack() => GrandAlliance.GrandAlliances[_lastTrack];
    public void SetLastSelectedTrack(int trackIndex) => _lastTrack = trackIndex;
    public int GetLastSelectedTrackIndex() => _lastTrack;
    public int? GetTrackIndexForFactionTrait(UnitTrait _) => 0;
    public ITreasureBeachBattleTokenProgression GetBattleTokenProgression() => New<TestTreasureBeachBattleTokenProgression>().Object;
    public string GetFeaturedHeroId() => _heroes[0][0];
    public int GetRequiredUnitAmountToPlay() => 3;
    /// <summary>
    /// Takes no hero or track into account, so it also holds for heroes listed as being of the
    /// wrong alliance.
    /// </summary>
    public bool IsHeroAllowedToPlayTier() => true;
}
