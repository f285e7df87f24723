/*
 * Supplies the checks, lookups and payment step from which derived modes build their battle flow.
 * Derived classes provide the number of tracks, the alliance of each track and the waves, and the
 * lookups here work on those. PayForBattle stores the lineup and spends the token before a battle,
 * while GrantXp and RollLoot apply its results locally. None of these three calls Save; that is
 * left to the derived class.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The common part of the waves mode and the treasure beach. Both have tracks, each open to the heroes of one grand alliance, with tiers of battles that are fought in order and cost a battle token each.
/// </summary>
public abstract class ATrackProgression(
    string owner, LogTopic logTopic, GameMode gameMode, BattleServices battleServices, MetaServices services)
{
    protected readonly MetaServices _services = services;
    protected readonly IUnitProgression _unitProgression = battleServices.Units;
    protected readonly ILootProgression _lootProgression = battleServices.Loot;
    protected readonly IGameEventService _gameEventService = services.Server;
    protected readonly IQuestEvents _questEvents = services.QuestChanges;
    protected readonly ITrackerProgression _trackerProgression = battleServices.Trackers;
    protected readonly IQuestEventHandler _questEventHandler = services.Quests;
    protected readonly IKalnLogger _logger = services.Logger;
    protected readonly IRandomGenerator _random = services.Random;
    protected readonly IBattlePassProgression _battlePassProgression = battleServices.BattlePass;
    protected readonly IBattleReconciliationProgression _battleReconciliationProgression = battleServices.Reconciliation;
    protected readonly Contract _contract = new(owner, logTopic, services.Logger);
    /// <summary>
    /// Keeps the last value set; nothing in this class resets it after a battle.
    /// </summary>
    protected WhereToFindSource _whereToFindSource = WhereToFindSource.DidNotComeFromWhereToFind;

    protected abstract int TrackCount { get; }

    /// <param name="trackIndex">The index of an existing track.</param>
    protected abstract string? GetAllowedGrandAlliance(int trackIndex);
    protected abstract IEnumerable<WaveConfigDto> GetAllWaves();

    public bool LoadBattleIsOnlineOnly() => battleServices.OnlineFeatures.IsLoadBattleCallOnlineOnly(gameMode);
    public void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource) => _whereToFindSource = whereToFindSource;

    // Tracks and their heroes

    public string GetGrandAllianceId(int trackIndex) => HasTrack(trackIndex) ? GetAllowedGrandAlliance(trackIndex) ?? "" : "";

    /// <summary>
    /// Null means either that the trait belongs to no grand alliance or that no track admits that
    /// alliance. If several tracks admit it, the lowest index wins.
    /// </summary>
    public int? GetTrackIndexForFactionTrait(UnitTrait factionTrait)
    {
        if (GrandAlliance.GetGrandAllianceId(factionTrait) is not { } grandAlliance) return null;
        for (int track = 0; track < TrackCount; track++)
        {
            if (GetAllowedGrandAlliance(track) == grandAlliance) return track;
        }
        return null;
    }

    public bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter)
    {
        using DisposableQMHashSet<string> tested = QMHashSetPool<string>.GetDisposable();
        foreach (WaveConfigDto wave in GetAllWaves())
        {
            foreach (string id in GetEnemyIds(wave))
            {
                // Add returns false for an id already seen, so an enemy that recurs in later waves
                // is put through the filter only once.
                if (tested.Add(id) && enemyFilter.IsAMatch(id, _unitProgression, _logger)) return true;
            }
        }
        return false;
    }

    protected bool HasTrack(int trackIndex) => HasIndex("Track", trackIndex, TrackCount);

    /// <summary>Whether the index exists; an error is logged if not.</summary>
    protected bool HasIndex(string what, int index, int count)
    {
        // With three tracks, indices 0 to 2 pass. Index 3 logs "Track index can't be bigger than
        // amount of tracks!", and -1 logs the other text.
        if (index >= 0 && index < count) return true;
        _contract.Require(false, index < 0 ? $"{what} index can't be < 0" : $"{what} index can't be bigger than amount of {what.ToLowerInvariant()}s!");
        return false;
    }

    /// <summary>All heroes of the player; these modes admit no machines of war.</summary>
    protected IEnumerable<string> GetEligibleHeroes()
    {
        using DisposableQMHashSet<string> unlocked = _unitProgression.GetIdsOfUnlockedUnits();
        // As an iterator, this runs only while the result is enumerated, and the set is disposed
        // when that enumeration ends. Enumerating again asks for the unlocked units anew.
        foreach (string id in unlocked)
        {
            if (!_unitProgression.IsMachineOfWar(id)) yield return id;
        }
    }

    /// <summary>
    /// A wave without enemies gives an empty sequence. Ids that occur several times are kept.
    /// </summary>
    protected static IEnumerable<string> GetEnemyIds(WaveConfigDto wave) => wave.enemies?.Values.SelectMany(ids => ids) ?? [];

    // Battles

    /// <returns>The heroes in the form that the server wants. Null without a battle token; nothing is spent then.</returns>
    protected List<HeroDetailDto>? PayForBattle(IAbstractStaminaProgression battleTokens, string lineupKey, List<string> lineupUnitIds)
    {
        // Require returns true when its condition does not hold, so this branch is the one without
        // a token.
        if (_contract.Require(battleTokens.CanSpend(1), "Out of battle tokens")) return null;
        // The heroes are looked up before anything is stored or spent, so an exception here costs
        // the player no token.
        List<HeroDetailDto> heroes = lineupUnitIds.ConvertAll(id => new HeroDetailDto(id, _unitProgression.GetUnit(id).GetPower()));
        // The lineup is passed as a new list, so later changes to the caller's list don't reach
        // it.
        _unitProgression.SetBattleLineupLocally(lineupKey, [.. lineupUnitIds]);
        battleTokens.Spend(1);
        return heroes;
    }

    protected void GrantXp(Dictionary<string, int> unitsXp)
    {
        foreach (var (unit, xp) in unitsXp) _unitProgression.GrantXpLocally(unit, xp);
    }

    protected LootResult RollLoot(List<Loot> loots, int lootMultiplier) =>
        _lootProgression.ProcessBattleRewardsLocally(gameMode, _random, loots, false, lootMultiplier, LootSource.Chest, null);

    protected void Save() => _services.Save.Save(UserProgressionSaveType.All);

    /// <summary>
    /// A value that the enum does not define is sent as -1 instead of its own number.
    /// </summary>
    protected static int ToServer(BattleOutcome outcome) => Enum.IsDefined(outcome) ? (int)outcome : -1;
    /// <summary>
    /// OfType drops entries that are null or not a Reward, so the list can be shorter than the
    /// result.
    /// </summary>
    protected static List<Reward> GetRewards(LootResult result) => [.. result.Rewards.IterateOverRewards().OfType<Reward>()];
}
