/*
 * Plays many battles of the computer against itself on worker threads and prints what came of
 * them. Run checks the options, picks one battle source and starts the workers; each takes the
 * next free index, derives a seed from it, plays the battle and stores the result in the slot of
 * that index. Meanwhile the main thread prints finished results in order, and only when all slots
 * are full do the Tell methods build their tables from them. Summarize comes last and supplies the
 * exit code, 1 if a battle failed.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using KalnBattle;
using KalnClient;
using KalnCore;
using Newtonsoft.Json;

namespace Kaln;

public sealed class BattlesCommand : Command
{
    public override string Name => "battles";
    public override string Help => "lets the computer play against itself without a window, and tells how each battle went and how fast it was";
    [Option("how many battles", "N", Max = 1_000_000)] public int Count { get; set; } = 20;
    [Option("the first battle's seed; the others follow", "S", Min = 0)] public int Seed { get; set; } = 1;
    [Option("battles fought at the same time", "T", Max = 256)] public int Threads { get; set; } = 1;
    [Option("level of the units", "L", Max = 99)] public int Level { get; set; } = 1;
    [Option("fights the campaigns' battles with the heroes that players have by then, and tells how often they won each")] public bool Campaign { get; set; }
    [Option("only these battles of the campaigns, such as 3,46", "A,B")] public string? Only { get; set; }
    [Option("with --campaign: the heroes are those of made-up players when they first come to a battle; 'new' ones take what they are led to, 'keen' ones know how to get more",
        "KIND")] public string? Players { get; set; }
    [Option("with --campaign: the heroes stay out of the enemies' reach until they can strike first, as people mostly do")] public bool Waits { get; set; }
    [Option("lets sides of the same power fight, and tells at the end how often each unit won")] public bool Even { get; set; }
    [Option("makes a plain unit up for each ability instead of drawing the content's")] public bool MadeUp { get; set; }
    [Option("fights battles of the special modes, such as bosses, survival and the rules of live matches")] public bool Modes { get; set; }
    [Option("fights the survival battle of the season with the heroes of somebody who has won N battles of the campaigns, and tells how often each wave was beaten", "N", Max = 60)] public int? Survival { get; set; }
    [Option("fights the battles of hero events, event campaigns, machines of war, waves, the beach and guild bosses with the heroes of somebody who has won N battles of the campaigns, and tells how often each was won; --only linearHero,boss takes some of them", "N", Max = 115)] public int? Events { get; set; }
    [Option("lets the second player, with the same units as the first, pick random moves")] public bool Random { get; set; }
    [Option("tells how often the computer took a kill, or struck at somebody wounded, when a plain attack could")] public bool Judge { get; set; }
    [Option("tells how often somebody was struck by an enemy out of whose reach he had been told to be")] public bool Reach { get; set; }
    [Option("tells how often an ability did something else than was foretold of it")] public bool Forecasts { get; set; }
    [Option("repeats each battle from its recording and compares what the two tell")] public bool Verify { get; set; }
    [Option("keeps the recordings of battles that fail, or that of the only battle, to be watched with ./play replay")] public bool Keep { get; set; }
    [Option("plays each battle at this speed (normal, faster or fastest) as the window shows it, too; tells which errors are logged and whether it ends the same", "SPEED")] public BattleSpeed? Shown { get; set; }

    [Option("writes down which board, units and abilities each battle had, a line each, as automatic battles send it to a server", "FILE")] public string? Report { get; set; }

    public override int Run()
    {
        if (Shown is not null && (Threads > 1 || Random)) throw new CommandException("--shown excludes --threads and --random");
        // Each option given adds 1, so a sum above 1 means that two of them compete for the choice
        // of the source below.
        if ((Campaign ? 1 : 0) + (Even ? 1 : 0) + (MadeUp ? 1 : 0) + (Modes ? 1 : 0) + (Survival is null ? 0 : 1) + (Events is null ? 0 : 1) > 1)
            throw new CommandException("only one of --campaign, --even, --made-up, --modes, --survival and --events can be had");
        // Players needs Campaign, while Only and Waits go with Events as well: --events 10 --only
        // boss passes, --events 10 --players new does not.
        if (!Campaign && (Players is not null || Events is null && (Only is not null || Waits))) throw new CommandException("--only, --players and --waits belong to --campaign");
        if (Keep) ReplayFiles.MakeRoom();
        ReplayFiles.KeepsPlayedBattles = false;
        // At most one of these options is set by now, so the order of the tests doesn't matter.
        // With none of them the battles are mixed, and --random asks for equal sides, so that the
        // units don't decide between planned and random moves.
        IBattleSource source = Events is { } victories ? new EventBattleSource(victories, Only?.Split(',') ?? []) : Survival is { } won ? new SurvivalBattleSource(won) : Campaign ? CreateCampaigns() : MadeUp
            ? new BuiltInBattles(Level) : Modes ? new ModeBattleSource() : Even ? new EvenBattleSource() : new MixedBattleSource(Level, equal: Random);
        using var reports = Report is null ? null : new ReportFile(Report);
        // A slot is written once, by the worker that drew its index, and null means that this
        // battle has not ended yet.
        var results = new BattleResult?[Count];
        // Serves only to wake the main thread: the indexes put in are not looked at when they are
        // taken out.
        using var finished = new BlockingCollection<int>();
        // Workers increment before they read, so -1 makes 0 the first index.
        var next = -1;
        var start = TimeProvider.System.GetTimestamp();
        // More threads than battles would find nothing to do. Each gets a stack of 16 MB.
        var workers = Enumerable.Range(0, Math.Min(Threads, Count)).Select(_ => new Thread(Work, maxStackSize: 16 << 20)).ToList();
        workers.ForEach(worker => worker.Start());

        // Results are printed in the order of the seeds, whatever the order in which the battles end.
        for (var printed = 0; printed < Count;)
        {
            // Waits until some battle ends, which need not be the next one to print. If they end
            // in the order 2, 0, 1, the first round prints nothing, the second prints 0, and the
            // third prints 1 and 2.
            finished.Take();
            while (printed < Count && Volatile.Read(ref results[printed]) is { } result)
            {
                Console.WriteLine(result);
                printed++;
            }
            if (FileStatus.HasReader()) continue;
            // Nobody reads the output any more, so the next increment of each worker lands beyond
            // the last index and it stops after its current battle. The summary is left out.
            Volatile.Write(ref next, Count);
            // Returning disposes the report file and the collection, which the workers use until
            // they end.
            workers.ForEach(worker => worker.Join());
            return 0;
        }
        // Units holds both sides as "a,b : c,d". Distinct counts a unit once for its side however
        // many of it fought, but one that stood on both sides counts for each, as a win and as a
        // loss.
        if (Even) TellWins(results.SelectMany(result => result!.Units.Split(" : ").SelectMany((side, i) => side.Split(',').Distinct().Select(unit => (unit, result!, i == 0)))), byWins: true);
        if (source is ContentBattleSource campaigns) TellCampaigns(campaigns, results!);
        if (Survival is not null) TellWaves(results!);
        if (source is EventBattleSource events) TellEvents(events, results!);
        if (Judge) TellChances([.. results.Select(result => result!.Chances!)]);
        if (Reach) TellReach(results!);
        if (Forecasts) TellForecasts(results!);
        return Summarize(results!, TimeProvider.System.GetElapsedTime(start));

        void Work()
        {
            // The increment is atomic, so no two workers get the same index.
            while (Interlocked.Increment(ref next) is var i && i < Count)
            {
                // After the largest seed comes 0, since negative ones can't be asked for.
                var seed = unchecked(Seed + i) & int.MaxValue;
                // A recording is passed on only with --keep. Each battle has a reporter of its
                // own, but all of them write into the one report file.
                var result = HeadlessBattle.Play(source, seed, Verify, Random ? 1 : 0, Judge, Keep ? (replay, failure) => KeepRecording(replay, seed, failure) : null,
                    reporter: reports is null ? null : new AutomaticBattleDataReporter(reports), waits: Waits, reach: Reach, blows: Forecasts);
                // A battle that has failed already is not shown. The list pattern matches only if
                // there is at least one fault, and that one becomes the first line of the failure,
                // by which Summarize groups.
                if (Shown is { } speed && result.Failure is null && ShownBattle.Check(source, result, speed) is [var fault, ..] faults)
                    result = result with { Failure = $"{fault}\n{string.Join('\n', faults.Skip(1))}" };
                // The result must be in its slot before the index is added; otherwise the main
                // thread could wake, find the slot empty and wait again without printing it.
                Volatile.Write(ref results[i], result);
                finished.Add(i);
            }
        }
    }

    private void KeepRecording(Replay replay, int seed, string? failure)
    {
        // Takes the recording of a battle that failed, or of the only one asked for, whether it
        // failed or not.
        if (failure is not null || Count == 1) ReplayFiles.SaveReplay(replay, $"Battles-{seed}.replay.txt", failure);
    }

    private static void TellWins(IEnumerable<(string Name, BattleResult Result, bool IsFirst)> fought, bool byWins)
    {
        // Battles without a winner are left out. A unit of the first side won if the winner is
        // "player", one of the second side if it is not: there both comparisons are false, and
        // false == false counts as a win.
        var wins = fought.Where(entry => entry.Result.Winner != "nobody").GroupBy(entry => entry.Name)
            .Select(entries => (Name: entries.Key, Pct: 100.0 * entries.Count(entry => entry.Result.Winner == "player" == entry.IsFirst) / entries.Count(), Battles: entries.Count()));
        // Sorted by wins, the weakest units come first; otherwise they keep the order in which
        // they first appear.
        foreach (var (name, pct, battles) in byWins ? wins.OrderBy(entry => entry.Pct) : wins) Console.WriteLine($"{name,-40}{pct,4:0} of 100 won, {battles} battles");
    }

    private ContentBattleSource CreateCampaigns()
    {
        // Text that is no number becomes 0, which the range check below refuses: "3,x" gives 3 and
        // 0 and ends in the error. Without --only the list is empty, which passes the check.
        var numbers = Only?.Split(',').Select(text => int.TryParse(text, out var number) ? number : 0).ToList() ?? [];
        // The source has to exist before the numbers can be checked, since it knows how many
        // battles there are.
        ContentBattleSource source = new() { Only = numbers };
        if (!numbers.TrueForAll(number => number >= 1 && number <= source.Count)) throw new CommandException($"--only takes numbers from 1 to {source.Count}");
        // The made-up players are prepared for the chosen battles only, or for all of them if none
        // were chosen.
        if (Players is not null)
            source.Players = new(source.Content, Players switch { "new" => true, "keen" => false, _ => throw new CommandException("--players takes new or keen") }, numbers.Count > 0
                ? numbers : [.. Enumerable.Range(1, source.Count)]);
        return source;
    }

    /// <summary>
    /// The announced difficulty is the index into these words, so their order matters and it must
    /// lie between 0 and 3.
    /// </summary>
    private static readonly string[] _words = ["easy", "medium", "hard", "very hard"];

    /// <summary>Compares the results of battles with the difficulty that the game announces to players before each battle.</summary>
    private static void TellCampaigns(ContentBattleSource campaigns, BattleResult[] results)
    {
        // Worked out once for each result, because the powers, the shares of the words and the
        // grouping at the end all look it up.
        var told = results.ToDictionary(result => result, result => campaigns.GetAnnouncedDifficulty(campaigns.NumberOf(result.Seed), result.Seed));
        Console.WriteLine("            of 100   and lost of their heroes                               players are told (and lose then, defeats included)");
        Console.WriteLine("battle         won  none  one  more  on average  most often             powers");
        foreach (var battle in results.GroupBy(result => campaigns.NumberOf(result.Seed)).OrderBy(battle => battle.Key)) Tell($"{battle.Key}", [.. battle]);
        Console.WriteLine("battle    weakest hero left   what hurt heroes: blows a battle, health each, round");
        foreach (var battle in results.GroupBy(result => campaigns.NumberOf(result.Seed)).OrderBy(battle => battle.Key)) TellWounds(battle.Key, [.. battle], campaigns.GetLightningVictory(battle.Key).TurnsNeeded(0));
        // These last lines put together all battles that were announced with the same word,
        // whichever battle of the campaigns they were.
        foreach (var word in results.GroupBy(result => told[result].Difficulty).OrderBy(word => word.Key)) Tell(_words[word.Key], [.. word]);

        void Tell(string what, List<BattleResult> battles)
        {
            // Lost heroes are counted in won battles only, except in the words at the end of the
            // line, which include defeats.
            var won = battles.FindAll(result => result.Winner == "player");
            // The hero who fell in the most won battles; null, which prints as blanks, if none
            // fell.
            var first = won.SelectMany(result => result.Fallen).GroupBy(hero => hero).OrderByDescending(hero => hero.Count()).FirstOrDefault()?.Key;
            var (own, enemy) = (battles.Average(result => told[result].Own), battles.Average(result => told[result].Enemy));
            // For each word, the share of battles announced with it and, in brackets, the heroes
            // lost on average. With 15 of 20 battles easy this starts with "easy 75".
            var words = battles.GroupBy(result => told[result].Difficulty).OrderBy(word => word.Key)
                .Select(word => $"{_words[word.Key]} {100 * word.Count() / battles.Count} ({word.Average(result => result.Fallen.Count):0.0})");
            Console.WriteLine(
                $"{what,-10}{Of100(_ => true),8}{Of100(fallen => fallen == 0),6}{Of100(fallen => fallen == 1),5}{Of100(fallen => fallen > 1),6}{won.Select(result => result.Fallen.Count).DefaultIfEmpty().Average(),12:0.0}"
                + $"  {first,-20}{own,5:0} : {enemy,-5:0}{enemy * 100 / own,4:0} %  {string.Join(", ", words)}");

            // Divides by all battles and not by the won ones, so that none, one and more add up to
            // the share won, apart from rounding. With 12 of 20 won, 9 of them without a loss, the
            // columns show 60 and 45.
            string Of100(Func<int, bool> lost) => $"{100.0 * won.Count(result => lost(result.Fallen.Count)) / battles.Count:0}";
        }
    }

    private static void TellWounds(int battle, List<BattleResult> results, int? quick)
    {
        // Sorted, so that the lines below can pick the quartiles by index: of 20 battles these are
        // the entries 5, 10 and 15.
        var least = results.Select(result => result.Wounds.LeastHealthPct).Order().ToList();
        // The three kinds of blow that cost the most health in total, each with its number per
        // battle, its average loss and the average round it came in. 30 blows in 20 battles show
        // as 1.5.
        var kinds = results.SelectMany(result => result.Wounds.Blows).GroupBy(blow => blow.By).OrderByDescending(kind => kind.Sum(blow => blow.Lost)).Take(3)
            .Select(kind => $"{kind.Key} {(double)kind.Count() / results.Count:0.0} x {kind.Average(blow => blow.Lost):0} in {kind.Average(blow => blow.Round):0.0}");
        // Two turns make a round. If quick is null the comparison is false for each battle, and
        // the share for the bonus is 0.
        Console.WriteLine($"{battle,-10}{least[least.Count / 4],3} {least[least.Count / 2],3} {least[least.Count * 3 / 4],3} %       {string.Join(", ", kinds)}; {results.Average(result => result.Turns) / 2:0.0} rounds, {100.0 * results.Count(result => result.Winner == "player" && result.Turns / 2 < quick) / results.Count:0} of 100 quick enough for the bonus; "
            + $"{Beaten(enemy => enemy.IsUnused)} of {Beaten(_ => true)} enemies fell before they had hurt anybody, {Beaten(enemy => enemy.IsUnused && enemy.Round <= 2)} of them by round 2");

        // Counts the beaten enemies that meet the condition in each battle and averages over all
        // battles, lost ones included.
        string Beaten(Func<(int Round, bool IsUnused), bool> counts) => $"{results.Average(result => result.Wounds.Beaten.Values.Count(counts)):0.0}";
    }

    private static void TellWaves(BattleResult[] results)
    {
        for (var wave = 1; wave <= results.Max(result => result.Waves.Beaten); wave++)
            Console.WriteLine($"{wave,3} waves beaten in {100.0 * results.Count(result => result.Waves.Beaten >= wave) / results.Length,4:0} of 100");
        Console.WriteLine($"score {results.Average(result => result.Waves.Score):0} on average, {results.Max(result => result.Waves.Score)} at most");
    }

    private static void TellEvents(EventBattleSource events, BattleResult[] results)
    {
        Console.WriteLine("battle                                    won of 100  heroes lost  rounds       powers  enemies beaten  damage");
        // Several seeds can lead to the same battle, and the source tells which one a seed stands
        // for. Ordinal order keeps the lines the same whatever the machine's language.
        foreach (var battle in results.GroupBy(result => events.Of(result.Seed)).OrderBy(battle => battle.Key.Name, StringComparer.Ordinal))
        {
            var (name, configuration, own, wanted) = battle.Key;
            // Against a boss only the damage to the boss counts.
            var damage = battle.Average(result => result.Wounds.Dealt.Where(kind => configuration.BossUnit is not { } boss || kind.Key == boss.UnitId).Sum(kind => kind.Value));
            // Rounds are half the turns. The wanted damage is added only where the battle has such
            // a goal, that is, where it is above 0.
            Console.WriteLine($"{name,-42}{100.0 * battle.Count(result => result.Winner == "player") / battle.Count(),10:0}{battle.Average(result => result.Fallen.Count),13:0.0}{battle.Average(result => result.Turns) / 2,8:0.0}{own,7} : {battle.Key.EnemyPower,-5}"
                + $"{battle.Average(result => result.Wounds.Beaten.Count),10:0.0} of {battle.Key.Enemies.Count,-2}{damage,10:0}{(wanted > 0 ? $" of {wanted}" : "")}");
        }
    }

    private static void TellChances(List<Chances> battles)
    {
        // A chance is counted whether it was used or not, and the missed ones are listed as well,
        // so those used are the difference.
        Tell("sure kills taken", battles.Sum(battle => battle.Kills), [.. battles.SelectMany(battle => battle.MissedKills)]);
        Tell("chances to hurt the wounded used", battles.Sum(battle => battle.Wounded), [.. battles.SelectMany(battle => battle.MissedWounded)]);
        foreach (var isFirst in new[] { true, false })
        {
            // Harm that cost no health is dropped here, so the counts of times below cover only
            // harm that was felt.
            var harm = battles.SelectMany(battle => battle.OwnHarm).Where(harm => harm.IsFirstSide == isFirst && harm.Lost > 0).ToList();
            Console.WriteLine($"the {(isFirst ? "first" : "second")} side lost {(double)harm.Sum(entry => entry.Lost) / battles.Count:0} health a battle to itself and to the ground, and {harm.Count(entry => entry.Died)} units; by:");
            foreach (var kind in harm.GroupBy(entry => entry.By).OrderByDescending(kind => kind.Sum(entry => entry.Lost)).Take(20))
                Console.WriteLine($"{kind.Sum(entry => entry.Lost),6} {kind.Key}, {kind.Count()} times, {kind.Count(entry => entry.Died)} died");
        }

        static void Tell(string what, int chances, List<Missed> missed)
        {
            // With 50 chances and 4 missed this prints 46 of 50 and 92.0 %. Without any chance the
            // divisor is 1 instead of 0, which gives 0.0 %.
            Console.WriteLine($"{chances - missed.Count} of {chances} {what} ({100.0 * (chances - missed.Count) / Math.Max(chances, 1):0.0} %); instead:");
            foreach (var kind in missed.GroupBy(miss => miss.Did).OrderByDescending(kind => kind.Count()).Take(20))
                Console.WriteLine($"{kind.Count(),6} {(kind.Key == "" ? "moved or waited" : kind.Key)}, such as {kind.First().Unit} before {kind.First().Enemy}");
        }
    }

    private static void TellReach(BattleResult[] results)
    {
        var battles = results.Select(result => result.Reach!).ToList();
        // True holds the surprises without a reason, which are the mistakes of the forecast; false
        // holds those that come with a reason. A lookup gives an empty sequence for a key it
        // lacks, so either group may be missing.
        var surprises = results.SelectMany(result => result.Reach!.Surprises.Select(it => (it, result.Seed))).ToLookup(it => it.it.Reason is null);
        // The sums are divided by at least 1, so that battles without tiles or questions print 0.
        // Time is averaged over the questions, not over the battles.
        Console.WriteLine($"{surprises[true].Count()} of {battles.Sum(battle => battle.Struck)} who were struck had been told to be out of the striker's reach; {100.0 * battles.Sum(battle => battle.Dangerous) / Math.Max(1, battles.Sum(battle => battle.Tiles)):0} of 100 tiles were in somebody's; a question took {battles.Sum(battle => battle.Time.TotalMilliseconds) / Math.Max(1, battles.Sum(battle => battle.Questions)):0.0} ms");
        foreach (var (it, seed) in surprises[true].OrderBy(it => it.it.Blow, StringComparer.Ordinal)) Console.WriteLine($"       {it.By} at {it.Unit} with {it.Blow}, battle {seed}, {it.Place}");
        var harder = results.SelectMany(result => result.Reach!.Harder.Select(it => (it, result.Seed))).ToList();
        Console.WriteLine($"{harder.Count} of {battles.Sum(battle => battle.Measured)} blows took more than had been told of them, critical hits left out; each took {battles.Sum(battle => battle.StrikeTime.TotalMilliseconds) / Math.Max(1, battles.Sum(battle => battle.Measured)):0.0} ms to tell:");
        // Grouped by blow, the most frequent first, and each shows the two cases that went
        // furthest beyond what was told: 30 instead of 20 comes before 45 instead of 40.
        foreach (var kind in harder.GroupBy(it => it.it.Blow).OrderByDescending(kind => kind.Count()).Take(20))
            Console.WriteLine($"{kind.Count(),6} {kind.Key}, such as {string.Join("; ", kind.OrderByDescending(it => it.it.Lost - it.it.Told).Take(2).Select(it => $"{it.it.Lost} instead of {it.it.Told} by {it.it.By}, battle {it.Seed}, {it.it.Place}"))}");
        // Unlike the single blows above, these compare what a unit lost in a whole turn with what
        // was told of all enemies together.
        var turns = results.SelectMany(result => result.Reach!.HarderTurns.Select(it => (it, result.Seed))).ToList();
        var units = Math.Max(1, battles.Sum(battle => battle.Units));
        // The share of points sets all that was lost against all that was told: 300 lost of 400
        // told gives 75, and more than 100 means that the forecasts were too low overall.
        Console.WriteLine($"{turns.Count} of {units} units lost more in a turn than had been told of all enemies together, critical hits left out; {battles.Sum(battle => battle.Hurt)} lost anything, and all together {100.0 * battles.Sum(battle => battle.LostTogether) / Math.Max(1, battles.Sum(battle => battle.ToldTogether)):0} of 100 points that had been told; each took {battles.Sum(battle => battle.LossTime.TotalMilliseconds) / units:0.0} ms to tell:");
        foreach (var (it, seed) in turns.OrderByDescending(it => it.it.Lost - it.it.Told).Take(20)) Console.WriteLine($"       {it.Lost} instead of {it.Told}, battle {seed}, {it.Blows}");
        Console.WriteLine($"and {surprises[false].Count()} of whom nobody could have told, because:");
        // For each reason, the three most frequent blows, each with the first case found and its
        // seed, with which that battle can be repeated.
        foreach (var kind in surprises[false].GroupBy(it => it.it.Reason).OrderByDescending(kind => kind.Count()))
            Console.WriteLine($"{kind.Count(),6} {kind.Key}, such as {string.Join("; ", kind.GroupBy(it => it.it.Blow).OrderByDescending(blow => blow.Count()).Take(3).Select(blow => $"{blow.First().it.By} at {blow.First().it.Unit} with {blow.Key}, battle {blow.First().Seed}"))}");
    }

    private static void TellForecasts(BattleResult[] results)
    {
        var battles = results.Select(result => result.Blows!).ToList();
        // Keeps the seed beside each mistake, because the mistake is printed with the battle it
        // happened in.
        var mistakes = results.SelectMany(result => result.Blows!.Mistakes.Select(it => (it, result.Seed))).ToList();
        var forecasts = Math.Max(1, battles.Sum(battle => battle.Forecasts));
        Console.WriteLine($"{mistakes.Count} of {battles.Sum(battle => battle.Units)} whom {forecasts} abilities hurt, or should have, fared otherwise than was foretold; a forecast took {battles.Sum(battle => battle.Time.TotalMilliseconds) / forecasts:0.0} ms");
        // All abilities with the same kind of mistake stand together, and within a kind the most
        // frequent come first.
        foreach (var kind in mistakes.GroupBy(it => (it.it.Mistake, it.it.Ability)).OrderBy(kind => kind.Key.Mistake).ThenByDescending(kind => kind.Count()))
            Console.WriteLine($"{kind.Count(),6} {kind.Key.Mistake} {kind.Key.Ability}, such as {string.Join("; ", kind.Take(2).Select(it => $"battle {it.Seed}, {it.it.Details}"))}");
    }

    private static int Summarize(BattleResult[] results, TimeSpan time)
    {
        // Sorted for the median and the slowest. With an even number the median is the upper of
        // the two middle ones: of 20 times, the entry 10.
        var times = results.Select(result => result.Time).Order().ToList();
        using var process = Process.GetCurrentProcess();
        // The rate uses the time of the whole run, so more threads can raise it, whereas median
        // and slowest are times of single battles. Shifting by 20 bits turns bytes into MB.
        Console.WriteLine($"{results.Length / time.TotalSeconds:0.0} battles a second; median {times[times.Count / 2].TotalMilliseconds:0} ms, slowest {times[^1].TotalMilliseconds:0} ms; "
            + $"at most {process.PeakWorkingSet64 >> 20} MB of memory");
        // Processor time and memory hardly depend on what else the machine does, unlike the times above.
        Console.WriteLine($"a battle took {process.TotalProcessorTime.TotalMilliseconds / results.Length:0} ms of processor time and {GC.GetTotalAllocatedBytes() / 1e6 / results.Length:0.0} MB of new objects; "
            + $"{GC.CollectionCount(0)} collections stopped all for {GC.GetTotalPauseDuration().TotalMilliseconds:0} ms; {Monitor.LockContentionCount} waits for locks");
        Console.WriteLine(string.Join(", ", results.GroupBy(result => result.Winner).OrderBy(winner => winner.Key).Select(winner => $"{winner.Key} won {winner.Count()}")));
        // Groups what was logged by its key over all battles, and gives the seed and value of the
        // first one as an example. Logged errors alone don't make a battle count as failed.
        foreach (var kind in results.SelectMany(result => result.Errors.Select(error => (error.Key, error.Value, result.Seed))).GroupBy(error => error.Key))
            Console.WriteLine($"logged in {kind.Count()} battles, such as {kind.First().Seed}: {kind.Key} {kind.First().Value}");
        var failed = results.Where(result => result.Failure is not null).ToList();
        if (failed.Count == 0) return 0;
        // Only the first line of a failure decides the group, so battles whose details differ
        // further down are told together. At most ten seeds are listed: 13 failures end with "and
        // 3 others".
        foreach (var kind in failed.GroupBy(result => result.Failure!.Split('\n')[0]))
            Console.Error.WriteLine($"{Folders.Program}: {kind.Key}: seed {string.Join(", ", kind.Take(10).Select(result => result.Seed))}{(kind.Count() > 10 ? $" and {kind.Count() - 10} others" : "")}\n{kind.First().Failure}");
        Console.Error.WriteLine($"{Folders.Program}: {failed.Count} of {results.Length} battles failed");
        return 1;
    }

    /// <summary>Writes reports into a file. It is locked, because several battles may end at once.</summary>
    private sealed class ReportFile(string path) : IBattleReportService, IDisposable
    {
        private readonly Lock _writing = new();
        private readonly StreamWriter _file = File.CreateText(path);

        public void PostBattleReport(string battleConfigId, string gameVersion, IReadOnlyList<(string Type, string Data)> customData)
        {
            // Put together before the lock is taken, so that workers wait for each other only
            // while a line is written. The JSON has no line breaks, which keeps each report on one
            // line.
            var report = JsonConvert.SerializeObject(new { battleConfigId, gameVersion, customData = customData.Select(it => new { key = it.Type, value = it.Data }) });
            lock (_writing) _file.WriteLine(report);
        }

        /// <summary>
        /// Writes out what the writer still holds in its buffer, so the end of the file would be
        /// missing without it.
        /// </summary>
        public void Dispose() => _file.Dispose();
    }
}
