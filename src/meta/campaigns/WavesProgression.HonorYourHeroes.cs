/*
 * Lets the player claim an extra reward for one hero of the lineup that won a waves battle for the
 * first time. CompleteLocation stores or clears that lineup through the two Locally methods, and
 * the getters show it through GetHeroesToHonor. ClaimRewardsOfHonorYourHeroes checks the choice,
 * marks the honours as claimed and asks the server, whose reward arrives through the inbox. The
 * possible rewards come from drop tables chosen by the track's current tier and the hero's
 * progression.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class WavesProgression
{
    /// <summary>
    /// The heroes whose honours were claimed while the server has not answered yet. They stay in the saved state, so that they can be claimed again if the game ends before the answer.
    /// </summary>
    private HonorYourHeroesData? _claimedHonours;

    /// <summary>
    /// False while a claim is awaiting its answer, because GetHeroesToHonor leaves out claimed
    /// honours.
    /// </summary>
    public bool HasUnclaimedRewardsOfHonorYourHeroes() => GetHeroesToHonor() != null;
    public int GetTrackIndexForHonorYourHeroes() => GetHeroesToHonor()?.TrackIndex ?? 0;

    /// <summary>
    /// Shows each hero with the progression index stored with the honours instead of reading it
    /// from the unit. Without honours the list is empty.
    /// </summary>
    public List<IUnitModel> GetLineupForHonorYourHeroes() => ListPool<IUnitModel>.Get((GetHeroesToHonor()?.Units ?? []).Select(
        unit => new UnitModelWithOverride(_unitProgression.GetUnit(unit.UnitId!), unit.ProgressionIndex, _unitProgression)));

    public List<PossibleReward> CalculatePossibleRewardsOfHonorYourHeroes(int trackIndex, IUnitModel unit) => !_featureUnlocker.HasUnlockedHonorYourHeroes() ? []
        : CalculateHonorYourHeroesLoot(trackIndex, unit).ConvertAll(
            loot => _lootProgression.CalculatePossibleReward(loot.Table, loot.Source, new HonorYourHeroesAdditionalLootSourceData(), null));

    /// <summary>
    /// Each rejected claim still calls onFinish with an error result, so a waiting screen gets its
    /// answer.
    /// </summary>
    public void ClaimRewardsOfHonorYourHeroes(IUnitModel? unit, Action<IDelayedRewardsResponseResult>? onFinish)
    {
        if (!_featureUnlocker.HasUnlockedHonorYourHeroes())
        {
            Fail();
            return;
        }
        // Honours already sent to the server count as missing, which stops a second claim for the
        // same victory.
        if (!_data.TryGetHonorYourHeroesData(out HonorYourHeroesData? data) || data == _claimedHonours)
        {
            _logger.Log("Trying to claim Honor Your Heroes reward that doesn't exist", LogTopic.Waves, LogLevel.Error, StackDict.New("unit.Id", unit?.Id));
            Fail();
            return;
        }
        if (unit == null || !data.Units.Exists(candidate => candidate.UnitId == unit.Id))
        {
            _logger.Log(
                "Trying to claim Honor Your Heroes reward for hero that doesn't exist", LogTopic.Waves, LogLevel.Error,
                StackDict.New("unit.Id", unit?.Id, "data.Units", string.Join(", ", data.Units.Select(candidate => $"{candidate.UnitId}: {candidate.ProgressionIndex}"))));
            Fail();
            return;
        }
        // Set before the request, since the answer can come at once and a repeated tap must
        // already find the claim.
        _claimedHonours = data;
        _gameEventService.ClaimRewardsOfHonorYourHeroes(data.Id, unit.Id, (answer, error) =>
        {
            // When the server refuses, the heroes can be honoured again.
            DelayedRewardsInboxItem? item = _inboxProgression.Receive(
                _services, LogTopic.Waves, "WavesProgression.ClaimRewardsOfHonorYourHeroes", answer, answer?.inboxItem, error, undo: null);
            // Another victory may have stored new honours while the answer was on its way. Only
            // the claimed ones are cleared; newer ones stay.
            if (_data.TryGetHonorYourHeroesData(out HonorYourHeroesData? pending) && pending == data) ClearLineupForHonorYourHeroesLocally();
            if (item != null) onFinish?.Invoke(new SuccessfulDelayedRewardsResponseResult(new(item)));
            else Fail();
        });

        void Fail() => onFinish?.Invoke(new ErrorDelayedRewardsResponseResult());
    }

    private HonorYourHeroesData? GetHeroesToHonor() =>
        _featureUnlocker.HasUnlockedHonorYourHeroes() && _data.TryGetHonorYourHeroesData(out HonorYourHeroesData? data) && data != _claimedHonours ? data : null;

    /// <summary>
    /// While the feature is locked nothing is stored, so a victory won before the unlock brings no
    /// honours later.
    /// </summary>
    private void SetLineupForHonorYourHeroesLocally(int id, int trackIndex, List<string> units)
    {
        if (!_featureUnlocker.HasUnlockedHonorYourHeroes()) return;
        _data.SetHonorYourHeroesData(id, trackIndex, units.Select(_unitProgression.GetUnit));
        Save();
    }

    private void ClearLineupForHonorYourHeroesLocally()
    {
        _data.ClearHonorYourHeroesData();
        Save();
    }

    /// <summary>
    /// The tier is the track's current one at the time of the call, not the tier in which the
    /// battle was won. Placeholders are filled in first, because Describe needs the finished table
    /// name to tell a chance from a certain reward.
    /// </summary>
    private List<Loot> CalculateHonorYourHeroesLoot(int trackIndex, IUnitModel unit) =>
        GetDropTablesForHonorYourHeroes(_data.GetCurrentTierIndex(trackIndex), unit.GetCurrentProgressionLevel()).ConvertAll(reward =>
        {
            string table = ProcessHonorYourHeroesDropTableName(reward.GetStringValue() ?? "", unit);
            return new Loot(Describe(table).HasProbability ? LootSource.Chance : LootSource.Chest, table);
        });

    /// <summary>
    /// Searches twice: the tier range first, then the progression range inside it. A missing
    /// configuration at either step gives an empty list.
    /// </summary>
    private List<PossibleRewardString> GetDropTablesForHonorYourHeroes(int currentTierIndex, int progressionIndex) =>
        Find(Find(_config.honorYourHeroes?.rewardsByTier, range => range.maxTierIndex, currentTierIndex)?.rewardsByProgressionIndex,
            range => range.maxProgressionIndex, progressionIndex)?.rewards ?? [];

    /// <summary>Finds the range for an index. Each range begins after the one before it, and the last one has no end.</summary>
    private static T? Find<T>(List<T>? ranges, Func<T, int> getLast, int index) where T : class
    {
        long first = 0;
        foreach (T range in ranges ?? [])
        {
            // With maxima 2, 5 and 9, index 4 passes the first range (0 to 2) and lands in the
            // second (3 to 5); index 12 gets the last. A maximum below its range's start still
            // covers one index: after 2, a maximum of 1 covers just 3. The sums are long so that a
            // maximum of int.MaxValue cannot overflow.
            long last = Math.Max(first, getLast(range));
            if (index <= last) return range;
            first = last + 1;
        }
        return ranges?.LastOrDefault();
    }

    /// <summary>
    /// Turns a shared table name into the hero's own: "x_[heroId]" becomes "x_abc" for the hero
    /// abc. A name without placeholders stays as it is.
    /// </summary>
    private static string ProcessHonorYourHeroesDropTableName(string dropTable, IUnitModel unit)
    {
        UnitProperties properties = unit.GetProperties();
        return dropTable.Replace("[heroId]", unit.Id).Replace("[affinityId]", properties.Affinity.ToConfigString()).Replace("[factionId]", properties.FactionId)
            .Replace("[grandAllianceId]", properties.GrandAllianceId);
    }
}
