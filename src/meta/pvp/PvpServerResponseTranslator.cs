/*
 * Turns server answers into the client's arena data. It keeps no state of its own: the Apply
 * methods change the objects they are given, and the Get methods build new ones. ApplyPvpState is
 * the way in for a whole state and stores seasons, ratings, leagues and results in a fixed order,
 * while GetPvpEncounters converts the opponents of the same state separately. Positions from the
 * leaderboard and from finished battles meet in ApplyPlayerPosition.
 */
using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>Copies the server's data about the arena into the player's state.</summary>
public static class PvpServerResponseTranslator
{
    public static void ApplyPvpState(PvpStateDto? state, PvpProgressionData data, IKalnLogger logger)
    {
        if (state == null)
        {
            // Without a state nothing is changed, so the player keeps the last known data.
            logger.Log("PvpStateDto is null!", LogTopic.PvP, LogLevel.Warning);
            return;
        }
        int newest = data.latestSeasonNumber = state.season?.season ?? data.latestSeasonNumber;
        // The pages may stay on an older season, but not on one that the server doesn't have. If
        // the newest is 5, a client number of 4 stays, while 0 and 7 become 5.
        if (data.clientSeasonNumber == 0 || data.clientSeasonNumber > newest) data.clientSeasonNumber = newest;
        // Compares with latestSeasonNumber, so it must run after that has been set above.
        data.DeleteTooNewSeasons(logger);
        if (state.seasonData == null) logger.Log("Did not receive any season data", LogTopic.PvP, LogLevel.Info);
        else
        {
            // Only the newest season and the one on the pages are stored; others in the answer are
            // ignored. If both are the same, the second call writes the same values again.
            StoreIfThere(newest, "Season data does not contain current season!");
            StoreIfThere(data.clientSeasonNumber, "Season data does not contain client season.");
        }

        // Clears ratings, title, group size and results, so that values missing from the state
        // don't survive from an earlier one. With false as the first argument it returns before it
        // reaches seasons and leagues, which were just stored or are still needed.
        data.Reset(resetNonSyncedData: false, keepLeaguesCache: true);
        (data.rating, data.actualGroupSize, data.trophies, data.tierReward) = (state.rating, state.actualGroupSize, state.trophies, state.tierReward);
        // List and version change together. If the server sends no leagues, the old list stays
        // valid and so must its version.
        if (state.pvpLeagues != null) (data.pvpLeagues, data.leaguesVersion) = (state.pvpLeagues, state.leaguesVersion);
        if (state.pvpStats != null) data.highestRating = state.pvpStats.highestRating;
        data.titleId = state.titleId;
        ApplyPvpSeasonResultState(data.seasonResults, state.seasonResults);

        void StoreIfThere(int number, string warning)
        {
            // The keys are plain digits, so the number must not be written in the style of the
            // player's language.
            string key = number.ToString(CultureInfo.InvariantCulture);
            if (state.seasonData.ContainsKey(key)) StoreSeason(state, data, logger, key);
            else logger.Log(warning, LogTopic.PvP, LogLevel.Warning);
        }
    }

    /// <summary>
    /// The number must be a key of seasonData, which ApplyPvpState checks before; a missing key
    /// throws.
    /// </summary>
    public static void StoreSeason(PvpStateDto state, PvpProgressionData data, IKalnLogger logger, string seasonNumber)
    {
        int number = int.Parse(seasonNumber, CultureInfo.InvariantCulture);
        logger.AddBreadcrumb(LogTopic.PvP, "Adding or updating pvp season data in pvpProgressionData! seasonNumber: {0}", number);
        // A known season is updated and not replaced, because it holds the position and the count
        // of victories not shown yet, which the state can't restore.
        if (!data.seasons.TryGetValue(number, out Season? season)) data.seasons[number] = season = new(number);
        ApplySeason(state.seasonData![seasonNumber], season, logger);
    }

    /// <summary>
    /// Overwrites everything the server knows about the season, except a position that is already
    /// set: a stored 12 stays if the state says 15. The victories not shown yet are kept too, so 6
    /// wins with 1 of them unshown still appear as 5.
    /// </summary>
    public static void ApplySeason(SeasonDataDto state, Season season, IKalnLogger logger)
    {
        // Only the first position is taken from here. Later ones come from battles and from the leaderboard, which are more recent.
        if (season.playerPosition == null && state.playerPosition >= 0) season.playerPosition = state.playerPosition;
        (season.numVictories, season.leagueIndex) = (state.wins, state.leagueIndex);
        (season.seasonStartedOn, season.seasonEndOn) = (state.seasonStartedOn.ToDateTimeUtcFromUnixMs(), state.seasonEndOn.ToDateTimeUtcFromUnixMs());
        (season.seasonTogglesOn, season.nextSeasonStartOn) = (state.seasonTogglesOn.ToDateTimeUtcFromUnixMs(), state.nextSeasonStartOn.ToDateTimeUtcFromUnixMs());
        (season.leagueConfig, season.leagueVisualId) = (state.leagueConfig, state.leagueConfig?.leagueVisualId);
        // These checks only log, and the season is stored all the same. Without a configuration
        // all three report, since the visual id and the tiers come from it.
        if (season.leagueConfig == null) LogError("League config not set for season!");
        if (season.leagueVisualId == null) LogError("League visual id not set for season!");
        if (season.leagueConfig?.tiers is not { Count: > 0 }) LogError("Tiers for season are null or empty!");

        void LogError(string message) => logger.Log(message, LogTopic.PvP, LogLevel.Error, StackDict.New("seasonNumber", season.seasonNumber));
    }

    /// <summary>
    /// Null leaves the given list as it is, while an empty list empties it. Entries that are null
    /// are dropped.
    /// </summary>
    public static void ApplyPvpSeasonResultState(List<PvpSeasonResultDto> results, List<PvpSeasonResultResponseDto?>? state)
    {
        if (state == null) return;
        results.Clear();
        results.AddRange(state.OfType<PvpSeasonResultResponseDto>().Select(GetPvpSeasonResult));
    }

    public static PvpSeasonResultDto GetPvpSeasonResult(PvpSeasonResultResponseDto state) => new()
    {
        season = state.season, newRating = state.newRating, finalRating = state.finalRating, finalTier = state.finalTier, trophiesGained = state.finalPoints,
        finalPosition = state.finalPosition, numPlayers = state.numPlayers, trophyId = state.trophyId, finalTitleId = state.finalTitleId,
        titleUpgraded = state.titleUpgraded, rewardConfig = state.seasonReward?.reward, finalLeagueIndex = state.finalLeagueIndex,
        newLeagueIndex = state.newLeagueIndex, hasClaimed = state.hasClaimed,
    };

    /// <summary>
    /// An encounter is identified by the id of its set and its index in the server's list, so the
    /// third one gets index 2. Sorting or filtering before this step would give opponents the wrong
    /// ids.
    /// </summary>
    public static List<PvpEncounterProgressionData> GetPvpEncounters(PvpStateDto state) =>
        [.. (state.pvpEncounters ?? []).Select((encounter, i) => GetPvpEncounter(encounter, new(state.encounterSetId, i)))];

    public static PvpEncounterProgressionData GetPvpEncounter(PvpEncounterDto encounter, PvpEncounterId id) => new()
    {
        encounterId = id, ratingGain = encounter.ratingGain, ratingLoss = encounter.ratingLoss, reducedRatingLoss = encounter.reducedRatingLoss,
        boardId = encounter.boardId, spawnPointsSet = encounter.spawnPointsSet, opponent = GetPvpOpponent(encounter.opponent ?? new()),
    };

    public static PvpOpponentProgressionData GetPvpOpponent(PvpOpponentDto opponent)
    {
        PvpOpponentProgressionData data = new()
        {
            userId = opponent.userId, displayName = opponent.displayName, avatar = opponent.CreateAvatarData(), titleId = opponent.pvpTitleId,
            rating = opponent.rating, level = opponent.level, position = opponent.position,
        };
        // Without units the opponent keeps the default lineups and machines.
        if (opponent.units is { } units)
        {
            (data.machineOfWarLineup, data.publicProfileMachineOfWarLineup) = (units.GetPvpMachineOfWarLineup(), units.GetPublicProfileMachineOfWarLineup());
            // The machines above are copied in any case, but the lineups only if the server sent
            // some; otherwise the defaults of the new object stay.
            if (units.lineup != null) (data.lineup, data.publicProfileLineup) = (units.GetPvpLineup(), units.GetPublicProfileLineup());
        }
        ApplyUnitInfo(opponent.units, data);
        ApplyItemInfo(opponent.items, data.items);
        return data;
    }

    /// <summary>
    /// Does nothing if the units or their table are missing, so callers need no check of their own.
    /// </summary>
    public static void ApplyUnitInfo(UnitsDto? units, PvpOpponentProgressionData opponent)
    {
        foreach (var (id, unit) in units?.units ?? []) opponent.AddUnit(id, GetUnitInfo(id, unit));
    }

    /// <summary>
    /// Adds to the target without clearing it; an item with the same id is replaced.
    /// </summary>
    public static void ApplyItemInfo(ItemsDto? items, Dictionary<ItemUID, IItemInstanceProgressData> target)
    {
        foreach (var (id, item) in items?.items ?? []) target[id] = GetItemInfo(id, item);
    }

    /// <summary>
    /// Missing upgrades and items become empty collections, so readers of the unit don't meet null
    /// there.
    /// </summary>
    public static UnitProgressData GetUnitInfo(string unitId, UnitPlayerStateDto unit) => new()
    {
        unitId = unitId, rank = unit.rank, progressionIndex = unit.progressionIndex, xpLevel = new(unit.xpLevel), xp = unit.xp,
        primaryAbility = Level.CreateValidOrLockedLevel(unit.primaryAbility), secondaryAbility = Level.CreateValidOrLockedLevel(unit.secondaryAbility),
        upgrades = unit.upgrades ?? [], items = unit.items ?? [],
    };

    public static ItemProgressData GetItemInfo(ItemUID id, ItemStateDto item) => new() { itemUID = id, itemConfigId = item.itemId, level = new(item.level) };

    /// <summary>
    /// An answer without a table counts as one without a rank and clears the position.
    /// </summary>
    public static void ApplyLeaderboardState(GetPvpLeaderboardResponseDto answer, PvpProgressionData data) => ApplyPlayerPosition(answer.leaderboard?.myRank, data);

    /// <summary>
    /// Without arena data in the answer the position stays as it was, unlike after a leaderboard
    /// without a rank.
    /// </summary>
    public static void ApplyFinishLocationDto(FinishPvpLocationResponseDto answer, PvpProgressionData data)
    {
        if (answer.pvp is { } pvp) ApplyPlayerPosition(pvp.newPosition, data);
    }

    /// <param name="position">Null for a player without a rank.</param>
    public static void ApplyPlayerPosition(int? position, PvpProgressionData data)
    {
        // Null must pass, because it removes the rank. A comparison of null with 0 is false, so
        // the negated form lets null and 0 through and stops only negative numbers such as -1;
        // position >= 0 would stop null as well. The position goes to the latest season, even if
        // the pages still show an older one, and is dropped if that season isn't stored.
        if (!(position < 0) && data.seasons.TryGetValue(data.latestSeasonNumber, out Season? season)) season.playerPosition = position;
    }
}
