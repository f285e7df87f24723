/*
 * Checks the rules of the arena on a player whose answers come from the local backend, without any
 * screens. Start creates the player from the test's folder and clock, so calling it again after
 * Keep acts like a restart of the game. Wait settles the services and unwraps an answer, and Fight
 * takes one duel from loading to its report. The tests move the clock by days to reach the end of
 * a season, and mostly refresh the arena before they read what has changed.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>The arena where there is no server.</summary>
public sealed class ArenaTests : IDisposable
{
    private const int DaysOfSeason = 7, Seasons = 6, Opponents = 5, Heroes = 5;
    private static readonly IBattleStatisticQuery _statistics = Placeholder.Of<IBattleStatisticQuery>();

    /// <summary>
    /// xUnit creates the class anew for each test case, so each has its own folder, which Dispose
    /// deletes with all that was kept in it.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-arena").FullName;
    private readonly GameContent _content = GameContent.Load(Folders.Content);
    private readonly TestClock _clock = new(new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc));
    private LocalPlayer _player = null!;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// Replaces the player with one read from the folder; whatever was not kept before is lost. The
    /// tokens are filled up each time, so a day's duels do not fail for want of them.
    /// </summary>
    private IPvpProgression Start()
    {
        _player = new(_content, _folder, new(Time: _clock));
        var arena = _player.Progression.pvpProgression;
        _player.Data.pvp.BattleTokens.SetFullEnergy(_content.Config.globalValues.pvpMaxStamina);
        return arena;
    }

    private T Wait<T>(Task<FetchResult<T>> answer)
    {
        // Settling has to come first, as it lets the pending answer arrive. The task must then be
        // complete, so reading its result cannot block.
        _player.Services.Settle();
        Assert.True(answer.IsCompleted);
        Assert.False(answer.Result.HasError(), answer.Result.Error?.ToString());
        return answer.Result.Data!;
    }

    private BattleEnd Fight(IPvpProgression arena, PvpEncounterProgressionData opponent, bool isWon, int days = 0)
    {
        IStartBattleResult? started = null;
        // The callback has to run before the call returns, as the result is examined on the next
        // line without settling.
        arena.LoadPvpBattle(opponent.encounterId, opponent.opponent.rating, opponent.opponent.position, result => started = result);
        var battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
        arena.StartPvpBattle(battle, _player.Progression.UnitProgression.GetStrongestPlayerUnits(Heroes), null);
        BattleEnd end = new(battle, _statistics, [], [], []);
        _player.Services.Settle();
        // The clock moves between start and report, so with seven days the season ends in the
        // middle of the duel.
        _clock.Now = _clock.Now.AddDays(days);
        // A victory is noted as unclaimed before it is reported; a defeat skips this and goes
        // through FailPvpBattle.
        if (isWon) arena.AddUnclaimedVictory();
        Wait(isWon ? arena.CompletePvpBattle(end, opponent.encounterId, 0, 100).Answer : arena.FailPvpBattle(end, opponent.encounterId, 0, false));
        return end;
    }

    /// <summary>The answer to the first report may have been lost, and the season may end in the middle of it.</summary>
    [Theory, InlineData(0), InlineData(DaysOfSeason)]
    public void ABattleCountsOnceHoweverOftenItIsReported(int days)
    {
        var arena = Start();
        MadeUpPlayer.WinBattles(_player, 20);
        Wait(arena.RefreshPvpDataAsync());
        var (before, opponent) = (arena.GetActualRating(), arena.GetLatestOpponents()![0]);
        // The end is kept because the same battle is reported again below, straight to the event
        // service. Were both reports counted, the rating would rise by twice the gain.
        var end = Fight(arena, opponent, isWon: true, days);
        (_player.Progression, _player.Services).Services.gameEventService.CompletePvpLocation(new(end, 1, null, null, null, 0), opponent.encounterId, 0, null);
        _player.Services.Settle();
        Wait(arena.RefreshPvpDataAsync());
        Assert.Equal(before + opponent.ratingGain, arena.GetActualRating());
    }

    /// <summary>Only those before the one place that is named rise, and only those behind the other fall.</summary>
    [Theory, InlineData(0, 0, 0), InlineData(1, 0, 1), InlineData(0, -1, -1)]
    public void TheFirstOfALeagueRiseAndTheLastFall(int further, int behind, int risen)
    {
        // The first season is played just to learn the place the player reaches. The second starts
        // from the same seed, time and battles, so it must end at that place again, which the
        // assertion checks too.
        var position = EndSeason("first").FinalPosition;
        // The limits are set around that place. With 1 and 0 the player stands before the first
        // limit and rises from league 2 to 3; with 0 and -1 they stand behind the second and fall
        // to 1; with 0 and 0 they are exactly on both and stay.
        foreach (var league in _content.Server.leagues)
        {
            (league.overPositionPromoted, league.underPositionDemoted) = (position + further, position + behind);
            // Neighbouring places pay 3 and 1, so being off by one in either direction would not
            // give the expected 2 trophies.
            league.leagueSeasonEndPositions = [new() { position = position - 1, trophyPoints = 3 }, new() { position = position, trophyPoints = 2 }, new() { position = position + 1, trophyPoints = 1 }];
        }
        var end = EndSeason("second");
        Assert.Equal((position, 2, 2 + risen, 2), (end.FinalPosition, end.PreviousLeagueIndex, end.NewLeagueIndex, end.TrophiesGained));
        var arena = _player.Progression.pvpProgression;
        arena.ClaimPendingSeasonEnd(end);
        Wait(arena.RefreshPvpDataAsync());
        Assert.Equal((2 + risen, 2), (arena.GetCurrentSeason()!.GetLeagueIndex(), arena.GetTotalTrophies()));

        PvpClaimedSeasonEndResult EndSeason(string name)
        {
            // Each run has its own clock that begins at the shared time. Moving the shared one
            // would let the second season start seven days later than the first.
            TestClock clock = new(_clock.Now);
            var folder = Directory.CreateDirectory(Path.Combine(_folder, name)).FullName;
            // Has to be written before the player is created from the folder. It fixes the seed
            // and puts the player into league 2, from which the expected leagues are counted.
            File.WriteAllText(Path.Combine(folder, "localbackend.json"), """{"version": 1, "seed": "test", "arena": {"season": 1, "league": 2}}""");
            _player = new(_content, folder, new(Time: clock));
            MadeUpPlayer.WinBattles(_player, 20);
            var arena = _player.Progression.pvpProgression;
            Wait(arena.RefreshPvpDataAsync());
            Fight(arena, arena.GetLatestOpponents()![0], isWon: true);
            clock.Now = clock.Now.AddDays(DaysOfSeason);
            Wait(arena.RefreshPvpDataAsync());
            return arena.GetPendingSeasonEnd()!;
        }
    }

    /// <summary>Whether the player takes each chest at once or both together.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ATierGivesItsChestWithItsLastVictoryAndOnlyOnce(bool takesAtOnce)
    {
        var arena = Start();
        MadeUpPlayer.WinBattles(_player, 20);
        Wait(arena.RefreshPvpDataAsync());
        var tiers = arena.GetCurrentSeason()!.GetLeagueTiers();
        // The deltas serve as numbers of victories, one win being one step. With deltas of 3 and
        // 4, the chests would come after wins 3 and 7 when taken at once, and both after win 7
        // otherwise.
        var (first, both) = (tiers[0].ratingDelta, tiers[0].ratingDelta + tiers[1].ratingDelta);
        List<int> chests = [];
        // Round 0 has no duel. It shows that no chest waits before the first victory, as a 0 in
        // the list would break the comparison at the end.
        for (var wins = 0; wins <= both; wins++)
        {
            if (wins > 0)
            {
                _player.Data.pvp.BattleTokens.SetFullEnergy(_content.Config.globalValues.pvpMaxStamina);
                Fight(arena, arena.GetLatestOpponents()![0], isWon: true);
                Wait(arena.RefreshPvpDataAsync());
            }
            // Leaves the chests lying until the last victory, so that two tiers are waiting
            // together.
            if (!takesAtOnce && wins < both) continue;
            // Claims until nothing is left, with a refresh after each chest. A chest given twice
            // would add another number to the list.
            while (arena.HasUnclaimedTierUpReward())
            {
                Assert.NotEmpty(arena.ClaimTierUpReward());
                chests.Add(wins);
                Wait(arena.RefreshPvpDataAsync());
            }
        }
        Assert.Equal([takesAtOnce ? first : both, both], chests);
    }

    /// <summary>Whoever leaves the game right after a duel finds its chest on another day, also in the next season.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AChestThatNobodyOpensInItsSeasonComesByLetter(bool isOpened)
    {
        var arena = Start();
        MadeUpPlayer.WinBattles(_player, 20);
        Wait(arena.RefreshPvpDataAsync());
        // Wins exactly as often as the first tier needs, so the last duel earns its chest.
        for (var wins = arena.GetCurrentSeason()!.GetLeagueTiers()[0].ratingDelta; wins > 0; wins--) Fight(arena, arena.GetLatestOpponents()![0], isWon: true);
        if (isOpened) Assert.NotEmpty(arena.ClaimTierUpReward());
        _player.Services.Settle();
        // Keeps the state with the chest open or not, before the clock passes the season's end.
        // The player that Start creates next reads it from the folder.
        _player.Keep();
        _clock.Now = _clock.Now.AddDays(DaysOfSeason);
        arena = Start();
        Wait(arena.RefreshPvpDataAsync());
        _player.Services.Settle();
        var letters = _player.Progression.InboxProgression.GetInboxItems().OfType<RewardedInfoUserInboxItem>().Where(it => it.bodyKey == "Letters/leftInArena_body").ToList();
        Assert.Equal(isOpened ? 0 : 1, letters.Count);
        // Holds in both cases: an unopened chest has moved into the letter and must not be
        // claimable in the arena as well.
        Assert.False(arena.HasUnclaimedTierUpReward());
        if (!isOpened) Assert.NotEmpty(letters[0].rewards!);
    }

    [Fact]
    public void WhoPaysForOthersMeetsOthers()
    {
        var arena = Start();
        MadeUpPlayer.WinBattles(_player, 20);
        Wait(arena.RefreshPvpDataAsync());
        var before = Meet();
        _player.Progression.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        Wait(arena.RefreshOpponentsAsync());
        // Except drops known ids and duplicates, so a count of five means that all opponents are
        // new and different from each other.
        Assert.Equal(Opponents, Meet().Except(before).Count());

        List<string?> Meet() => arena.GetLatestOpponents()!.ConvertAll(it => it.opponent.userId);
    }

    /// <summary>The player's game still stands there.</summary>
    [Fact]
    public void ASeasonWithoutBattlesIsToldAfterItsEnd()
    {
        var arena = Start();
        Wait(arena.RefreshPvpDataAsync());
        var season = _player.Data.pvp.clientSeasonNumber;
        _clock.Now = _clock.Now.AddDays(DaysOfSeason);
        GetPvpEncountersResponseDto? answer = null;
        // Asks the service directly and not through the arena, whose state still names the old
        // season. The answer must hold both that season and the one after it.
        _player.Services.gameEventService.GetPvps(0, null, false, (response, _) => answer = response);
        _player.Services.Settle();
        Assert.Equal([$"{season}", $"{season + 1}"], answer!.pvpState!.seasonData!.Keys.Order());
    }

    [Fact]
    public void WhoeverIsMetTellsTheSameOfThemselvesEverywhere()
    {
        var arena = Start();
        MadeUpPlayer.WinBattles(_player, 20);
        Wait(arena.RefreshPvpDataAsync());
        var members = 0;
        foreach (var opponent in arena.GetLatestOpponents()!.Select(it => it.opponent))
        {
            var profile = Wait(arena.GetPlayerProfileAsync(opponent.userId!));
            Assert.Equal((opponent.displayName, opponent.level, opponent.rating, opponent.position), (profile.heroInfo!.player!.name, (int)profile.heroInfo.player.powerLevel, profile.pvpInfo!.rating, profile.pvpInfo.playerPosition));
            // Not everybody is in a guild. Those who are get counted, and the check after the loop
            // makes sure that the comparison with the guild's list ran at least once.
            if (profile.guildInfo is not { } guild) continue;
            Assert.Equal(opponent.level, Assert.Single(guild.members!, member => member.displayName == opponent.displayName).level);
            members++;
        }
        Assert.InRange(members, 1, int.MaxValue);
        var table = Wait(arena.RequestLeaderboardAsync(true)).localPlayers;
        Assert.All(table.Where(it => !it.isPlayer), it => Assert.Equal(it.rating, Wait(arena.GetPlayerProfileAsync(it.userId!)).pvpInfo!.rating));
    }

    [Fact, Trait("Category", "Slow")]
    public void SeasonsPassAndPay()
    {
        Start();
        for (int i = 1; i <= 20; i++)
        {
            _player.EndBattle(i, 3, false, _player.Progression.UnitProgression.GetUnlockedUnitIds().Take(Heroes).ToDictionary(hero => hero, _ => 100), _statistics);
            MadeUpPlayer.GoOn(_player);
        }
        // Each day begins with Start, which reads the folder, so the twenty battles have to be
        // kept first.
        _player.Keep();
        HashSet<string> met = [];
        int ends = 0, tiers = 0;
        for (int day = 0; day < Seasons * DaysOfSeason; day++)
        {
            // The first round stays on the starting day. 42 rounds thus move the clock 41 times,
            // and of six seasons five are seen to end.
            if (day > 0) _clock.Now = _clock.Now.AddDays(1);
            var arena = Start();
            var units = _player.Progression.UnitProgression;
            Wait(arena.RefreshPvpDataAsync());
            // A finished season has to be claimed and the arena refreshed before the new one
            // counts as running, which the check below demands for each day.
            if (arena.GetSeasonCycleStep() == PvpSeasonCycleStep.PendingSeasonEndReward)
            {
                var end = arena.GetPendingSeasonEnd()!;
                Assert.True(end is { HasRewards: true, TrophiesGained: > 0, AmountOfMissedSeasons: 0 });
                Assert.NotEmpty(arena.ClaimPendingSeasonEnd(end)!.Rewards);
                ends++;
                Wait(arena.RefreshPvpDataAsync());
            }
            Assert.Equal(PvpSeasonCycleStep.Running, arena.GetSeasonCycleStep());

            var opponents = arena.GetLatestOpponents()!;
            Assert.Equal(Opponents, opponents.Select(it => it.opponent.userId).Distinct().Count());
            // Add answers true for an id that is not in the set yet, so each day must bring at
            // least one such opponent.
            Assert.Contains(opponents, it => met.Add($"{it.opponent.userId}"));
            int own = units.GetStrongestPlayerUnits(Heroes).Sum(units.GetPowerForUnit);
            // With an own power of 1000, opponents between 500 and 2000 are accepted.
            Assert.All(opponents, it => Assert.InRange(it.opponent.GetPublicProfileLineupPower(units, _player.Progression.itemProgression, new NullLogger(), false), own / 2, own * 2));

            var rating = arena.GetActualRating();
            // The first duel is lost and the other four are won. The list is read again for each,
            // so the sum below relies on the opponents keeping their places in it.
            for (int i = 0; i < Opponents; i++) Fight(arena, arena.GetLatestOpponents()![i], isWon: i > 0);
            Wait(arena.RefreshPvpDataAsync());
            // ratingLoss is added, not subtracted, so it carries its own sign.
            Assert.Equal(rating + opponents.Skip(1).Sum(it => it.ratingGain) + opponents[0].ratingLoss, arena.GetActualRating());
            // Those who were not beaten yet were drawn when the player stood lower.
            var gains = arena.GetLatestOpponents()!.OrderBy(it => it.opponent.rating).ThenBy(it => it.ratingGain).Select(it => it.ratingGain).ToList();
            // Ordered by rating, the gains must already be ascending: whoever stands higher never
            // gives less. Equal ratings are ordered by gain, so a tie cannot fail the check.
            Assert.Equal(gains.Order(), gains);
            for (; arena.HasUnclaimedTierUpReward(); tiers++) Assert.NotEmpty(arena.ClaimTierUpReward());
            // Without this the next day's Start would not know of today's duels and chests.
            _player.Keep();
        }
        var last = _player.Progression.pvpProgression;
        Assert.Equal(Seasons - 1, ends);
        Assert.True(tiers > Seasons);
        // Who wins most battles rises from league to league.
        Assert.Equal(last.GetNumPvpLeagues() - 1, last.GetCurrentSeason()!.GetLeagueIndex());
        var table = Wait(last.RequestLeaderboardAsync(true));
        // The player's own row must occur once and agree with the position that the table names
        // separately.
        Assert.Equal(table.heroPosition, Assert.Single(table.localPlayers, it => it.isPlayer).position);
        Assert.Equal(table.localPlayers.Select(it => it.rating).OrderDescending(), table.localPlayers.Select(it => it.rating));
        Assert.Equal(last.GetTotalTrophies(), Assert.Single(Wait(last.RequestTrophyLeaderboardAsync()).localPlayers, it => it.isPlayer).trophyScore);
        Assert.NotNull(Wait(last.GetPlayerProfileAsync(table.localPlayers.Find(it => !it.isPlayer)!.userId!)).heroInfo?.units);
    }
}
