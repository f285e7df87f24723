using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The arena. In a season of one week the player competes with a group of made-up players. There are new opponents from this group each day.</summary>
public sealed class LocalArena : ILocalFeature
{
    private const string Key = "arena", LeaguesVersion = "1";
    private const int FirstLeague = 1, FirstRating = 1000, Gain = 20, Loss = 10, LeastGain = 10, MostGain = 35, LeastLoss = 4, MostLoss = 16;

    /// <summary>The number of players in the hall of fame, and the trophies of the best one.</summary>
    private const int HallSize = 50, MostTrophies = 2400;

    /// <summary>The least strength of players in the hall of fame and at the top of the highest league.</summary>
    private const double LeastOfBest = 0.6;

    /// <summary>The greatest power of an opponent, as a multiple of the player's.</summary>
    private const double MostPower = 1.9;
    private static readonly NullLogger _silence = new();
    private const int GroupRise = 600, GroupSpread = 60, SeenAround = 5, SeenAtTop = 10;

    /// <summary>The number of places that can be skipped to avoid an avatar that is already shown.</summary>
    private const int FarFace = 8;

    /// <summary>The distances of the opponents from the player's place. The first three are visible: a hard one, a fair one and an easy one.</summary>
    private static readonly int[] _distances = [-13, -2, 8, -7, 3];

    private sealed class State
    {
        public int season, league = FirstLeague, rating = FirstRating, ratingAtStart = FirstRating, highest = FirstRating, trophies, wins, battles, lastBattle, draws;
        public int claimedTier = -1;

        /// <summary>The running battle and its opponent; null when its result is known.</summary>
        public int? openBattle, openEncounter;
        public string? day;
        public List<PvpEncounterDto> encounters = [];
        public List<PvpSeasonResultResponseDto> results = [];
        public SeasonDataDto? before;
    }

    private sealed record Rival(LocalNeighbour Who, int Rating);

    public IReadOnlyList<string> Events =>
        ["GET_PVP_STATE", "LOAD_PVP_LOCATION", "COMPLETE_PVP_LOCATION", "FAIL_PVP_LOCATION", "ABORT_LOCATION", "CLAIM_PVP_SEASON_END_REWARD", "CLAIM_PVP_TIER_REWARD", "GET_PVP_LEADERBOARD_2", "GET_PVP_TROPHY_LEADERBOARD", "GET_PLAYER_INFO"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        // All modes report battles that are left, but only here that is a defeat.
        if (type == "ABORT_LOCATION" && (context.Get<State>(Key) is not { openBattle: { } open } || open != (int?)data["battleId"])) return null;
        if (context.Content.Server.leagues.Count <= FirstLeague) throw new LocalRefusal("not_available");
        var state = GetState(context, type == "COMPLETE_PVP_LOCATION" ? (int?)data["battleId"] : null);
        object? answer = null;
        switch (type)
        {
            case "GET_PVP_STATE":
                answer = new GetPvpEncountersResponseDto { pvpState = GetArena(context, state, (bool?)data["forceOpponentRefresh"] == true) };
                break;
            case "LOAD_PVP_LOCATION":
                (state.openBattle, state.openEncounter) = ((int?)data["battleId"], (int?)data["encounterIndex"]);
                break;
            case "ABORT_LOCATION":
                if (state.openBattle is { } left) End(context, state, left, state.openEncounter, isWon: false);
                break;
            case "COMPLETE_PVP_LOCATION" or "FAIL_PVP_LOCATION":
                if ((int?)data["battleId"] is { } battle && battle != state.lastBattle) End(context, state, battle, (int?)data["encounterIndex"], type[0] == 'C');
                answer = new FinishPvpLocationResponseDto { pvp = new() { newPosition = GetPosition(context, state) } };
                break;
            case "CLAIM_PVP_SEASON_END_REWARD":
                (state.results, state.before) = ([], null);
                break;
            case "CLAIM_PVP_TIER_REWARD":
                var claimed = (int?)data["tierIndex"] ?? -1;
                if (claimed < CountFilled(GetLeague(context, state), state.wins)) state.claimedTier = Math.Max(state.claimedTier, claimed);
                // The rewards were claimed on the screen, so the message about them isn't needed.
                else LocalInbox.Forget(context, letter => letter.id == GetLetterId(state.season - 1, claimed));
                break;
            case "GET_PVP_LEADERBOARD_2": return new GetPvpLeaderboardResponseDto { leaderboard = GetLeaderboard(context, state) };
            case "GET_PVP_TROPHY_LEADERBOARD": return new GetPvpTrophyLeaderboardResponseDto { leaderboard = GetTrophies(context, state) };
            default: return GetProfile(context, state, (string?)data["requestedUserId"]);
        }
        context.Set(Key, state);
        return answer;
    }

    // Seasons

    private static DateTime GetStart(int season) => LiveEventRun.FirstDay.AddDays(7 * (season - 1));
    private static int GetNumber(DateTime at) => (int)Math.Floor((at - LiveEventRun.FirstDay).TotalDays / 7) + 1;
    private static PvpLeagueDto GetLeague(LocalContext context, State state) => context.Content.Server.leagues[Math.Clamp(state.league, 0, context.Content.Server.leagues.Count - 1)];

    /// <param name="won">The duel that is being reported as a victory; null without one.</param>
    private static State GetState(LocalContext context, int? won)
    {
        var state = context.Get<State>(Key);
        if (state is null)
        {
            // Lost data is restored from the player's progress.
            var known = context.Save.pvp;
            var season = known.seasons.GetValueOrDefault(known.latestSeasonNumber);
            state = new() { trophies = known.trophies, season = known.latestSeasonNumber, wins = season?.numVictories ?? 0, league = season?.leagueIndex ?? FirstLeague, claimedTier = season?.lastClaimedTier ?? -1 };
            if (known.rating > 0) state.rating = state.ratingAtStart = known.rating;
            state.highest = Math.Max(state.rating, known.highestRating);
        }
        var now = GetNumber(context.Now);
        if (state.season == now) return state;
        if (state.season < now)
        {
            // An open duel belongs to the season in which it began. Unless its victory is being reported, it counts as left.
            if (state.openBattle is { } open) End(context, state, open, state.openEncounter, isWon: open == won);
            EndSeason(context, state);
        }
        (state.season, state.ratingAtStart, state.wins, state.battles, state.claimedTier, state.day) = (now, state.rating, 0, 0, -1, null);
        return state;
    }

    /// <summary>Ends the season. A player without battles gets no result.</summary>
    private static void EndSeason(LocalContext context, State state)
    {
        if (state.battles == 0)
        {
            // The player's game still asks for the result.
            if (state.results.Count == 0) state.before = GetSeason(context, state);
            return;
        }
        SendChests(context, state);
        var leagues = context.Content.Server.leagues;
        var (league, position) = (GetLeague(context, state), GetPosition(context, state, GetStart(state.season).AddDays(7)));
        var prize = league.leagueSeasonEndPositions.FindLast(prize => prize.position <= position);
        var rises = league.CanPlayerBePromoted() && position < league.overPositionPromoted;
        var falls = league.CanPlayerBeDemoted() && position > league.underPositionDemoted;
        var newLeague = Math.Clamp(state.league + (rises ? 1 : falls ? -1 : 0), FirstLeague, leagues.Count - 1);
        state.before = GetSeason(context, state);
        state.results.Add(new()
        {
            season = state.season, finalRating = state.rating, newRating = state.rating, finalPosition = position, numPlayers = league.idealSize, finalPoints = prize?.trophyPoints ?? 0,
            finalTier = state.claimedTier, seasonReward = prize?.reward is { } reward ? new() { reward = reward } : null, finalLeagueIndex = state.league, newLeagueIndex = newLeague,
        });
        state.trophies += prize?.trophyPoints ?? 0;
        state.league = newLeague;
    }

    /// <returns>The number of tiers that this number of victories fills.</returns>
    private static int CountFilled(PvpLeagueDto league, int wins)
    {
        var reached = 0;
        return league.tiers.TakeWhile(tier => (reached += tier.ratingDelta) <= wins).Count();
    }

    private static InboxItemGUID GetLetterId(int season, int tier) => new(LocalContext.GetId($"arena/{season}/{tier}"));

    /// <summary>Sends the chests that were won but not opened before the game was closed.</summary>
    private static void SendChests(LocalContext context, State state)
    {
        var (league, loot) = (GetLeague(context, state), new LootCalculator(context.Config, _silence));
        for (var tier = state.claimedTier + 1; tier < CountFilled(league, state.wins); tier++)
        {
            if (league.tiers[tier].reward is not { chestId: var chest } || context.Player?.productsProgression.GetChestConfigRewards(chest) is not { Length: > 0 } rewards) continue;
            LocalInbox.Add(context, new RewardedInfoUserInboxItem
            {
                id = GetLetterId(state.season, tier), type = nameof(InboxItemType.userRewardedInfo), createdAt = context.Now.ToMillisSince1970Long(), icon = "trophy",
                senderKey = "UI/GameMode_Screen_Pvp_Title", titleKey = "Letters/left_title", bodyKey = "Letters/leftInArena_body", rewards = [.. rewards.Select(loot.GetRewardDto)],
            });
        }
    }

    private static SeasonDataDto GetSeason(LocalContext context, State state)
    {
        var next = GetStart(state.season + 1);
        return new()
        {
            wins = state.wins, leagueIndex = state.league, playerPosition = state.battles == 0 ? null : GetPosition(context, state), leagueConfig = GetLeague(context, state),
            seasonStartedOn = GetStart(state.season).ToMillisSince1970Long(), seasonEndOn = next.AddHours(-2).ToMillisSince1970Long(), seasonTogglesOn = next.AddHours(-1).ToMillisSince1970Long(),
            nextSeasonStartOn = next.ToMillisSince1970Long(),
        };
    }

    private static PvpStateDto GetArena(LocalContext context, State state, bool wantsOthers)
    {
        var day = context.Now.ToString("yyyyMMdd", System.Globalization.CultureInfo.InvariantCulture);
        if (state.day != day || wantsOthers || state.encounters.Count == 0)
        {
            state.day = day;
            state.draws++;
            // New opponents must not be the same ones again.
            HashSet<string?> former = wantsOthers ? [.. state.encounters.Select(before => before.opponent?.userId)] : [];
            state.encounters = [];
            for (var i = 0; i < _distances.Length; i++) state.encounters.Add(Draw(context, state, i, state.encounters, former));
        }
        // The ranking and the player's place have changed since the opponents were drawn.
        var rivals = GetRivals(context, state).ToDictionary(rival => rival.Who.Id);
        var own = rivals.Values.Count(rival => rival.Rating > state.rating);
        foreach (var encounter in state.encounters)
        {
            if (encounter.opponent is not { userId: { } id } opponent || !rivals.TryGetValue(id, out var now)) continue;
            (opponent.rating, opponent.position) = (now.Rating, GetPlace(now, state));
            SetStakes(encounter, own - now.Who.Place);
        }
        var (current, league) = (GetSeason(context, state), GetLeague(context, state));
        Dictionary<string, SeasonDataDto> seasons = new() { [Name(state.season)] = current };
        if (state.before is { } before) seasons[Name(GetNumber(before.seasonStartedOn.ToDateTimeUtcFromUnixMs()))] = before;
        var unclaimed = state.claimedTier + 1;
        return new()
        {
            rating = state.rating, trophies = state.trophies, actualGroupSize = league.idealSize, season = new() { season = state.season }, seasonData = seasons, seasonResults = [.. state.results],
            pvpStats = new() { highestRating = state.highest }, leaguesVersion = LeaguesVersion, pvpLeagues = context.Content.Server.leagues, encounterSetId = $"{day}_{state.draws}", pvpEncounters = state.encounters,
            tierReward = unclaimed < CountFilled(league, state.wins) ? new() { tierIndex = unclaimed, reward = league.tiers[unclaimed].reward } : null,
        };

        static string Name(int season) => season.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }

    // Other players

    private static int GetSize(LocalContext context, State state) => GetLeague(context, state).idealSize - 1;
    private static double GetPassed(State state, DateTime at) => Math.Clamp((at - GetStart(state.season)).TotalDays / 7, 0, 1);

    /// <summary>The players of the group without the player himself, beginning with the best.</summary>
    private static List<Rival> GetRivals(LocalContext context, State state, DateTime? at = null)
    {
        var (size, passed) = (GetSize(context, state), GetPassed(state, at ?? context.Now));
        return [.. LocalNeighbour.Draw(context, $"arena{state.season}", size).Select(who => new Rival(who, GetRating(state, 1 - (double)who.Place / size, passed)))];
    }

    /// <param name="share">1 for the best of a group, and nearly 0 for the last.</param>
    /// <param name="passed">The share of the season that has passed.</param>
    private static int GetRating(State state, double share, double passed) => Math.Max(0, state.ratingAtStart + (int)((share - 0.1) * GroupSpread + GroupRise * share * share * passed));

    private static int GetPosition(LocalContext context, State state, DateTime? at = null) => GetRivals(context, state, at).Count(rival => rival.Rating > state.rating);

    /// <summary>Returns the place of a rival. The player has a place after his first battle, in front of those with the same rating.</summary>
    private static int GetPlace(Rival rival, State state) => rival.Who.Place + (state.battles > 0 && rival.Rating <= state.rating ? 1 : 0);

    /// <param name="others">The other opponents. No player and no avatar appears twice.</param>
    private static PvpEncounterDto Draw(LocalContext context, State state, int i, IEnumerable<PvpEncounterDto> others, HashSet<string?>? former = null)
    {
        var rivals = GetRivals(context, state);
        var random = LocalContext.GetRandom($"{context.Seed}/{state.season}/{state.draws}/{state.lastBattle}/{i}");
        List<PvpOpponentDto?> known = [.. others.Select(other => other.opponent)];
        var own = rivals.Count(rival => rival.Rating > state.rating);
        var place = own + _distances[i] + random.Next(-2, 3);
        // A player at one end of the table gets the nearest opponents.
        var near = rivals.Where(rival => former?.Contains(rival.Who.Id) != true && !known.Exists(other => other?.userId == rival.Who.Id))
            .OrderBy(rival => Math.Abs(rival.Who.Place - place) + (known.Exists(other => other?.avatar == rival.Who.Avatar) ? FarFace : 0)).ToList();
        var rival = near.Find(rival => IsBeatable(context, rival.Who)) ?? near[0];
        var board = context.Config.battles.pvpBoards!.Draw($"{context.Seed}/{state.season}/{state.draws}/{state.lastBattle}/{i}", board => board.BoardId)!;
        PvpEncounterDto encounter = new()
        {
            boardId = board.BoardId, spawnPointsSet = board.SpawnPointsSet,
            opponent = new()
            {
                userId = rival.Who.Id, displayName = rival.Who.Name, avatar = rival.Who.Avatar, rating = rival.Rating, position = GetPlace(rival, state), level = GetLevel(context, rival.Who),
                units = rival.Who.GetUnits(context), items = new() { items = [] },
            },
        };
        SetStakes(encounter, own - rival.Who.Place);
        return encounter;
    }

    /// <summary>Sets the rating that can be won or lost. Opponents above the player give more and take less.</summary>
    /// <param name="above">The number of places by which the opponent is above the player.</param>
    private static void SetStakes(PvpEncounterDto encounter, int above)
    {
        var loss = Math.Clamp(Loss - above / 2, LeastLoss, MostLoss);
        (encounter.ratingGain, encounter.ratingLoss, encounter.reducedRatingLoss) = (Math.Clamp(Gain + above, LeastGain, MostGain), -loss, -loss / 2);
    }

    /// <summary>Whether the opponent's power isn't too great. It differs much between heroes with the same progress.</summary>
    private static bool IsBeatable(LocalContext context, LocalNeighbour who)
    {
        if (context.Player is not { UnitProgression: var units, itemProgression: var items }) return true;
        var own = units.GetStrongestPlayerUnits(LocalNeighbour.Heroes).Sum(units.GetPowerForUnit);
        return who.GetUnits(context).units!.Sum(hero => new PvpUnitModel(PvpServerResponseTranslator.GetUnitInfo(hero.Key, hero.Value), [], units, items, _silence).GetPower()) <= own * MostPower;
    }

    private static void End(LocalContext context, State state, int battle, int? index, bool isWon)
    {
        (state.lastBattle, state.battles, state.openBattle, state.openEncounter) = (battle, state.battles + 1, null, null);
        var fought = index is { } number ? state.encounters.ElementAtOrDefault(number) : null;
        // Older versions have stored losses as positive numbers.
        state.rating = Math.Max(0, state.rating + (isWon ? fought?.ratingGain ?? Gain : -Math.Abs(fought?.ratingLoss ?? Loss)));
        state.highest = Math.Max(state.highest, state.rating);
        if (!isWon) return;
        state.wins++;
        // A beaten opponent is replaced by another one.
        if (index is { } i && i >= 0 && i < state.encounters.Count) state.encounters[i] = Draw(context, state, i, state.encounters);
    }

    // Tables

    private static PvpLeaderboardResponseDto GetLeaderboard(LocalContext context, State state)
    {
        var position = GetPosition(context, state);
        var rows = GetRivals(context, state).ConvertAll(rival => ToRow(rival.Who, rival.Rating, GetPlace(rival, state)));
        if (state.battles > 0) rows.Insert(position, GetOwnRow(context, state.rating, position));
        return new()
        {
            myRank = state.battles > 0 ? position : null, myPoints = state.rating, topPlayersLocalGroup = [.. rows.Take(SeenAtTop)],
            local = [.. rows.Skip(Math.Max(0, position - SeenAround)).Take(2 * SeenAround + 1)],
            topPlayersTopGroup = GetBest(context, state).ConvertAll(who => ToRow(who, GetRatingOfBest(state, who), who.Place)), topPlayersOpponentData = [],
        };
    }

    /// <summary>The best players of the highest league.</summary>
    private static List<LocalNeighbour> GetBest(LocalContext context, State state)
    {
        var rivals = GetRivals(context, state).ConvertAll(rival => rival.Who.Id).ToHashSet();
        return LocalNeighbour.Draw(context, $"top{state.season}", SeenAtTop, who => who.Strength > LeastOfBest && !rivals.Contains(who.Id));
    }

    private static int GetRatingOfBest(State state, LocalNeighbour who) => state.highest + GroupRise * 3 - who.Place * GroupSpread;

    internal static PvpLeaderboardResponsePlayerDto ToRow(LocalNeighbour who, int rating, int position) =>
        new() { userId = who.Id, displayName = who.Name, avatarId = who.Avatar, rating = rating, position = position };

    internal static PvpLeaderboardResponsePlayerDto GetOwnRow(LocalContext context, int rating, int position)
    {
        var (player, avatar) = (context.Save.player, context.Save.player.profile.Avatar);
        return new() { userId = context.UserId, displayName = player.name, avatarId = avatar.AvatarId, avatarFrameId = avatar.FrameId, rating = rating, position = position };
    }

    private static List<LocalNeighbour> GetHallOfFame(LocalContext context) => LocalNeighbour.Draw(context, "trophies", HallSize, who => who.Strength > LeastOfBest);

    /// <summary>The trophies of a player in the hall of fame.</summary>
    private static int GetTrophies(LocalNeighbour who) => MostTrophies * (HallSize - who.Place) * (HallSize - who.Place) / (HallSize * HallSize);

    private static PvpTrophyLeaderboardResponseDto GetTrophies(LocalContext context, State state)
    {
        var rows = GetHallOfFame(context).ConvertAll(who => new PvpTrophyLeaderboardResponsePlayerDto
        {
            userId = who.Id, displayName = who.Name, avatarId = who.Avatar, pvpTotalPoints = GetTrophies(who),
        });
        var own = GetOwnRow(context, 0, 0);
        rows.Add(new() { userId = own.userId, displayName = own.displayName, avatarId = own.avatarId, avatarFrameId = own.avatarFrameId, pvpTotalPoints = state.trophies });
        rows = [.. rows.OrderByDescending(row => row.pvpTotalPoints)];
        for (var i = 0; i < rows.Count; i++) rows[i].position = i;
        var position = rows.FindIndex(row => row.userId == context.UserId);
        return new() { myRank = position, top = [.. rows.Take(SeenAtTop)], local = [.. rows.Skip(Math.Max(0, position - SeenAround)).Take(2 * SeenAround + 1)] };
    }

    // Profiles

    private static PlayerInfoResponseDto GetProfile(LocalContext context, State state, string? userId)
    {
        if (userId == context.UserId)
        {
            var (player, units) = (context.Save.player, context.Save.units);
            return new()
            {
                userId = userId, heroInfo =
                    new() { player = new() { name = player.name, powerLevel = player.GetRealPowerLevel(), totalPower = context.Player?.UnitProgression.GetAccumulatedPowerOfAllPlayerUnits() ?? 0,
                        profile = new() { avatar = player.profile.Avatar, theme = player.profile.Theme, ornament = player.profile.Ornament }, createdAt = player.createdAt?.ToMillisSince1970Long() ?? 0 },
                        units = GetOwnUnits(units), items = new() { items = [] } },
                pvpInfo = new() { rating = state.rating, leagueIndex = state.league, playerPosition = GetPosition(context, state), ranked = state.battles > 0, trophies = state.trophies },
                guildInfo = LocalGuild.FindOf(context, userId)?.ToState(),
            };
        }
        if (LocalNeighbour.Find(context, userId) is not { } who) throw new LocalRefusal("no_such_user");
        var (guild, level) = (LocalGuild.FindOf(context, userId), GetLevel(context, who));
        var board = context.Config.battles.pvpBoards!.Draw($"{context.Seed}/{userId}/{context.Now.Ticks}", board => board.BoardId)!;
        return new()
        {
            userId = userId, friendlyMatchInfo = new() { mapId = board.BoardId, spawnPointSetId = board.SpawnPointsSet },
            heroInfo = new() { player = new() { name = who.Name, powerLevel = (Level)level, totalPower = who.GetTotalPower(context, level), profile = new() { avatar = AvatarData.CreateOrDefault(who.Avatar, null) } },
                units = who.GetUnits(context), items = new() { items = [] } },
            pvpInfo = DescribeArena(),
            guildInfo = guild?.ToState(),
        };

        // Describes the player's place in the arena, and his trophies if he is in the hall of fame.
        PvpInfoDto DescribeArena()
        {
            var arena = DescribePlace();
            if (GetHallOfFame(context).Find(it => it.Id == userId) is { } famous) arena.trophies = GetTrophies(famous);
            return arena;
        }

        PvpInfoDto DescribePlace() =>
            GetRivals(context, state).Find(rival => rival.Who.Id == userId) is { } rival ? new() { rating = rival.Rating, leagueIndex = state.league, playerPosition = GetPlace(rival, state), ranked = true }
            : GetBest(context, state).Find(best => best.Id == userId) is { } leader
                ? new() { rating = GetRatingOfBest(state, leader), leagueIndex = context.Content.Server.leagues.Count - 1, playerPosition = leader.Place, ranked = true }
            : DescribeElsewhere();

        // Describes a player in another group of the same league.
        PvpInfoDto DescribeElsewhere()
        {
            var share = (who.Strength + 1) / 2;
            return new() { rating = GetRating(state, share, GetPassed(state, context.Now)), leagueIndex = state.league, playerPosition = (int)Math.Round((1 - share) * GetSize(context, state)), ranked = true };
        }
    }

    /// <summary>The level, which is the same as in the player's guild.</summary>
    private static int GetLevel(LocalContext context, LocalNeighbour who) => LocalGuild.FindOf(context, who.Id)?.GetLevel(who) ?? who.GetLevel(context, least: 1);

    private static UnitsDto GetOwnUnits(IUnitProgressionData units)
    {
        var lineup = units.GetLineup(UnitsDto.PUBLIC_PROFILE_LINEUP_KEY).ToList();
        if (lineup.Count == 0) lineup = LocalNeighbour.GetBest(units).ConvertAll(unit => unit.unitId);
        return new()
        {
            lineup = new() { [UnitsDto.PUBLIC_PROFILE_LINEUP_KEY] = lineup, [UnitsDto.PVP_LINEUP_KEY] = lineup }, mowLineup = [],
            units = lineup.Where(units.HasUnit).Select(units.GetUnit).ToDictionary(unit => unit.unitId, unit => new UnitPlayerStateDto
            {
                rank = unit.rank, progressionIndex = unit.progressionIndex, xpLevel = (int)unit.xpLevel, xp = unit.xp, primaryAbility = (int)unit.primaryAbility, secondaryAbility = (int)unit.secondaryAbility,
                upgrades = unit.upgrades,
            }),
        };
    }
}
