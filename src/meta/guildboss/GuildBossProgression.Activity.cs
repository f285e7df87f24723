/*
 * Tracks who is fighting the guild boss and how much damage the members have done, and keeps both
 * up to date between server answers. A new set state goes through UpdateFightingPlayers, which
 * rebuilds the fighters, while events about other members go through the Apply methods. These
 * change the fighters or the encounter objects of the current set and then broadcast. The activity
 * list and the contribution totals are computed from the same encounter objects at each call, so a
 * local change shows up in them at once. Results of other sets come from the server and are cached
 * for one guild at a time.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class GuildBossProgression
{
    private const int MaxActivities = 30;

    /// <summary>What the members of a guild did to sets that are over.</summary>
    private readonly Dictionary<GuildBossSetKey, List<GuildBossPlayerContributionSummary>> _pastGuildBossSetDataCache = [];
    /// <summary>
    /// The guild whose results fill the cache above. Late answers are compared with it before they
    /// are stored.
    /// </summary>
    private string? _cachedGuildId;

    private DateTime TimeNow => _timeSource.GetServerTimeUtcAsDateTime();

    /// <summary>Whether a battle has lasted so long that the message of its end must have got lost.</summary>
    private bool IsOver(DateTime startedOn) => TimeNow - startedOn >= TimeSpan.FromSeconds(_globalValues.guildBossUiFightingPlayersTimeoutInSeconds);

    /// <summary>
    /// Logs an unreadable time and gives null, so that one bad entry does not stop a whole list.
    /// Callers give null their own meaning: AddFightingPlayer takes the present time instead, and
    /// GetPlayerActivities sorts the entry last.
    /// </summary>
    private DateTime? ReadTime(string? millisecondsSince1970)
    {
        try
        {
            return millisecondsSince1970.ToDateTimeUtcFromUnixMs();
        }
        catch (ArgumentException exception)
        {
            _logger.LogError(LogTopic.GuildBoss, "Unreadable time in the guild boss state: {0}", exception.Message);
            return null;
        }
    }

    /// <summary>
    /// Gives null unless the set is the current one, so a late event about an earlier set cannot
    /// change the encounter with the same index in the present set. An index outside the list gives
    /// null as well.
    /// </summary>
    private GuildBossEncounterDto? GetCurrentEncounter(GuildBossSetId setId, EncounterIndex encounterIndex) =>
        GetCurrentGuildBossSet() is { } current && current.setId == setId ? current.encounters?.ElementAtOrDefault(encounterIndex.GetIntValue()) : null;

    // Who is fighting

    private void UpdateFightingPlayers(CurrentGuildBossSetDto currentSet)
    {
        // A state without encounters leaves the known fighters alone, whereas an empty list clears
        // them.
        if (currentSet.encounters != null)
        {
            _progressionData.CurrentlyFightingPlayers.Clear();
            foreach (GuildBossEncounterDto encounter in currentSet.encounters)
            {
                foreach (GuildBossBattleContributionDto battle in encounter.battleContributions ?? [])
                {
                    // A filled completedOn marks a finished battle. Fighters are kept by user id,
                    // so a battle without one cannot be listed.
                    if (!string.IsNullOrEmpty(battle.completedOn) || battle.userId == null) continue;
                    AddFightingPlayer(
                        currentSet.setId, new(encounter.encounterId), battle.userId, _delegate.GetMember(battle.userId)?.user.avatar ?? default, ReadTime(battle.startedOn));
                }
            }
        }
        BroadcastEncounterStarted();
    }

    /// <summary>
    /// An unknown start counts as now, which gives the entry the full timeout from this moment. A
    /// known start beyond the timeout is refused, and the result false spares
    /// ApplyEncounterStartedEvent a broadcast.
    /// </summary>
    private bool AddFightingPlayer(GuildBossSetId setId, EncounterIndex encounterIndex, string userId, AvatarData avatar, DateTime? startedOn)
    {
        if (startedOn is { } start && IsOver(start)) return false;
        _progressionData.AddCurrentlyFightingPlayer(new(setId, encounterIndex, userId, avatar, startedOn ?? TimeNow));
        return true;
    }

    /// <summary>
    /// Runs lazily: nothing happens before the caller enumerates, and the removal of outdated
    /// entries is reached only when the enumeration runs to its end.
    /// </summary>
    public IEnumerable<GuildBossFightingPlayerData> GetCurrentlyFightingPlayers(EncounterIndex encounterIndex)
    {
        if (GetCurrentGuildBossSet() is not { } current) yield break;
        string? ownId = _delegate.GetUserId();
        List<GuildBossFightingPlayerData> gone = [];
        // The copy is needed because the caller runs code between two yields, and a fighter added
        // in that time could make an enumeration of the live values throw.
        foreach (GuildBossFightingPlayerData player in _progressionData.CurrentlyFightingPlayers.Values.ToList())
        {
            // Outdated entries are collected whichever encounter was asked for. A fighter who is
            // merely filtered out by the second condition stays in the data.
            if (player.SetId != current.setId || IsOver(player.Timestamp)) gone.Add(player);
            else if (player.UserId != ownId && player.EncounterIndex == encounterIndex && _delegate.IsMemberOfCurrentGuild(player.UserId)) yield return player;
        }
        foreach (GuildBossFightingPlayerData player in gone)
        {
            // The member may have begun another battle since the server was asked.
            if (_progressionData.CurrentlyFightingPlayers.GetValueOrDefault(player.UserId) == player) _progressionData.RemoveCurrentlyFightingPlayer(player.UserId);
        }
    }

    // Events about the other members

    public void ApplyEncounterStartedEvent(GuildBossEventDto guildBossEventDto, string? eventTime)
    {
        // A start that arrives after the encounter has fallen or the set has changed is dropped,
        // because nobody can be fighting there any more.
        if (guildBossEventDto.sourceUserId is not { } userId
            || GetCurrentEncounter(guildBossEventDto.setId, guildBossEventDto.encounterId) is not { enemyHpLeft: > 0 }) return;
        if (AddFightingPlayer(guildBossEventDto.setId, guildBossEventDto.encounterId, userId, guildBossEventDto.sourceAvatarData, ReadTime(eventTime)))
        {
            BroadcastEncounterStarted();
        }
    }

    public void ApplyEncounterCompletedEvent(GuildBossEventDto guildBossEventDto, string? eventTime)
    {
        string? userId = guildBossEventDto.sourceUserId;
        if (userId != null && _progressionData.RemoveCurrentlyFightingPlayer(userId)) BroadcastEncounterCompleted();
        // The player's own deeds were counted when they happened.
        if (userId != _playerEventService.GetLoginUserId())
        {
            GuildBossBattleContributionDto contribution = new()
            {
                userId = userId, damageDealt = guildBossEventDto.damageDealt, damageType = guildBossEventDto.damageType, completedOn = eventTime,
            };
            // The entry carries completedOn from the event, so Summarize counts it as finished
            // unless the event came without a time.
            AddPlayerContribution(contribution, guildBossEventDto.setId, guildBossEventDto.encounterId);
        }
        // The event brings the health that is left, not a difference, so it is applied for the
        // player's own battles too without counting their damage twice.
        SetBossHealthLocally(guildBossEventDto.currentHp, guildBossEventDto.setId, guildBossEventDto.encounterId);
    }

    public void ApplyEncounterKilledEvent(GuildBossEventDto guildBossEventDto, string? eventTime)
    {
        // When the boss falls, the crystals of its set are gone too.
        bool wasAnybodyThere = guildBossEventDto.guildBossEncounterType == GuildBossEncounterType.Crystal
            ? _progressionData.RemoveCurrentlyFightingPlayers(guildBossEventDto.encounterId)
            : _progressionData.RemoveCurrentlyFightingPlayers(guildBossEventDto.setId);
        // Only the list of fighters changes here. Health and contributions are left to the other
        // events and to the next server state.
        if (wasAnybodyThere) BroadcastEncounterKilled();
    }

    /// <summary>Health only falls: messages may arrive in the wrong order.</summary>
    private void SetBossHealthLocally(int currentHp, GuildBossSetId setId, EncounterIndex encounterIndex)
    {
        int health = Math.Max(0, currentHp);
        // With 700 left here, a message of 900 is taken as outdated and dropped, and one of 700
        // would change nothing, so it causes no broadcast. A message of 650 is taken over.
        if (GetCurrentEncounter(setId, encounterIndex) is not { } encounter || health >= encounter.enemyHpLeft) return;
        encounter.enemyHpLeft = health;
        BroadcastHealthChanged();
    }

    /// <summary>
    /// Takes a difference, unlike SetBossHealthLocally, so calling it twice for one hit would count
    /// the hit twice. The result stops at zero: 300 left and a hit of 500 give 0.
    /// </summary>
    public void SubtractBossHealthLocally(int subtractHp, GuildBossSetId setId, EncounterIndex encounterIndex)
    {
        if (GetCurrentEncounter(setId, encounterIndex) is not { } encounter) return;
        if (encounter.enemyHpLeft <= 0) return;
        encounter.enemyHpLeft = Math.Max(0, encounter.enemyHpLeft - subtractHp);
        BroadcastHealthChanged();
    }

    /// <summary>
    /// Writes into the shared state of the current set, so the activity list and the totals contain
    /// the entry from the next call on. A contribution to another set is dropped without a
    /// broadcast.
    /// </summary>
    public void AddPlayerContribution(GuildBossBattleContributionDto contribution, GuildBossSetId setId, EncounterIndex encounterIndex)
    {
        if (GetCurrentEncounter(setId, encounterIndex) is not { } encounter) return;
        (encounter.battleContributions ??= []).Add(contribution);
        BroadcastEncountersChanged();
    }

    // The contributions of the members

    private SocialUser GetPlayer(string? userId) => _delegate.GetMember(userId)?.user ?? new() { userId = userId ?? "" };

    public List<GuildBossPlayerActivity> GetPlayerActivities()
    {
        List<GuildBossPlayerActivity> activities = [];
        foreach (GuildBossEncounterDto encounter in GetCurrentGuildBossSet()?.encounters ?? [])
        {
            // Later entries come first, and since the sort below is stable they stay first among
            // equal times. Reverse is called through Enumerable because the list's own Reverse
            // would turn the shared state around in place.
            foreach (GuildBossBattleContributionDto contribution in Enumerable.Reverse(encounter.battleContributions ?? []))
            {
                if (contribution.damageDealt <= 0) continue;
                activities.Add(new()
                {
                    Type = contribution.damageType.ToGuildBossPlayerActivityType(), Player = GetPlayer(contribution.userId), Value = contribution.damageDealt,
                    Time = ReadTime(contribution.completedOn), EncounterIndex = new(encounter.encounterId),
                });
            }
        }
        // The cut comes after sorting the entries of all encounters together, so the newest remain
        // wherever they happened. A null time sorts last and is the first to be cut.
        return [.. activities.OrderByDescending(activity => activity.Time).Take(MaxActivities)];
    }

    public List<GuildBossPlayerContributionSummary> GetPlayerContributions() => Summarize(GetCurrentGuildBossSet() is { } current ? [current] : []);

    /// <summary>
    /// Folds all encounters of the given sets into one summary per user. It serves both the current
    /// set and sets from the server, so both are counted by the same rules.
    /// </summary>
    private List<GuildBossPlayerContributionSummary> Summarize(List<CurrentGuildBossSetDto> sets)
    {
        // The insertion order matters: the final sort is stable, so members with equal boss damage
        // stay in the order in which they first appeared.
        OrderedDictionary<string, GuildBossPlayerContributionSummary> summaries = [];
        foreach (GuildBossEncounterDto encounter in sets.SelectMany(set => set.encounters ?? []))
        {
            foreach (GuildBossBattleContributionDto contribution in encounter.battleContributions ?? [])
            {
                // An attack that is still going on has no result yet.
                if (string.IsNullOrEmpty(contribution.completedOn)) continue;
                string userId = contribution.userId ?? "";
                if (!summaries.TryGetValue(userId, out GuildBossPlayerContributionSummary? summary))
                {
                    summaries.Add(userId, summary = new() { Player = GetPlayer(contribution.userId) });
                }
                if (encounter.type == GuildBossEncounterType.Crystal) summary.CrystalDamage += contribution.damageDealt;
                else summary.BossDamage += contribution.damageDealt;
                // Bombs add damage but are not battles: two battles and one bomb give
                // AmountOfBattles 2.
                if (contribution.damageType == GuildBossDamageType.Battle) summary.AmountOfBattles++;
            }
        }
        return [.. summaries.Values.OrderByDescending(summary => summary.BossDamage)];
    }

    /// <summary>
    /// The callback runs before this method returns when the state is missing, the set is the
    /// current one or the result is cached. Otherwise it waits for the server. A null list means
    /// that no result could be obtained.
    /// </summary>
    public void GetGuildBossSetData(TierIndex tierIndex, SetIndex setIndex, Action<List<GuildBossPlayerContributionSummary>?, string?> callback)
    {
        if (Season is not { } season || GetCurrentGuildBossSet() is not { } current)
        {
            callback(null, null);
            return;
        }
        string? bossId = GetGuildBossUnitId(tierIndex, setIndex, season.seasonConfigId.GetStringValue(), new(0));
        // The server only keeps results of sets that are over; those of the present one are known here.
        if (tierIndex == current.tier && setIndex == current.set)
        {
            callback(GetPlayerContributions(), bossId);
            return;
        }
        // The key below does not name the guild, so the whole cache has to go when the guild
        // changes. The var pattern matches null too and only gives the value a name.
        if (_delegate.GetCurrentGuildId() is var guildId && guildId != _cachedGuildId)
        {
            _pastGuildBossSetDataCache.Clear();
            _cachedGuildId = guildId;
        }
        // Sets that are still to come were last fought in the round before.
        bool isAhead = tierIndex == current.tier && setIndex.GetIntValue() > current.set.GetIntValue();
        // With set 1 of a tier current in round 4, set 3 of that tier is stored under round 3 and
        // set 0 under round 4. Once the guild has passed set 3, its key changes, and the old
        // result is not shown for the new round.
        GuildBossSetKey key = new(season.season, tierIndex, setIndex, isAhead ? current.loopIndex - 1 : current.loopIndex);
        if (_pastGuildBossSetDataCache.TryGetValue(key, out List<GuildBossPlayerContributionSummary>? known))
        {
            callback(known, bossId);
            return;
        }
        _gameEventService.GetGuildBossContributions(season.season, tierIndex, setIndex, (response, error) =>
        {
            // An error and an answer without sets look the same to the caller. Neither is cached,
            // so the next call asks again.
            if (error != null || response?.sets is not { Count: > 0 } sets)
            {
                callback(null, null);
                return;
            }
            List<GuildBossPlayerContributionSummary> summaries = Summarize(sets);
            // If another call has meanwhile given the cache to a different guild, the caller still
            // gets this result, but it is not stored.
            if (guildId == _cachedGuildId) _pastGuildBossSetDataCache[key] = summaries;
            callback(summaries, bossId);
        });
    }
}
