/*
 * Simulates made-up players over days of play and prints averages of how they get on. Run gets the
 * learned battle odds, lets a few seeded players of each kind play all days, and hands them to
 * Tell, which prints the report from their day reports and counters. With --before it takes
 * another path: KeepOne has LiveUntil play a single player up to a certain battle, without learned
 * odds, and save him in a folder. Both paths set the time travel of TimeManager back at the end,
 * since it is shared by the process.
 */
using KalnCore;
using KalnMeta;

namespace Kaln;

public sealed class EconomyCommand : Command
{
    public override string Name => "economy";
    public override string Help => "lets made-up players go through some weeks, and tells how their heroes grow and what they lack";
    /// <summary>
    /// Left empty, this means all kinds of players in the report, but only the usual one with
    /// --before.
    /// </summary>
    [Argument("only this player", "PLAYER", "casual", "keen", "eager", "hoarder")] public string Player { get; set; } = "";
    [Option("how many days", "N", Max = 365)] public int Days { get; set; } = 30;
    [Option("how many players of each kind", "N", Max = 100)] public int Count { get; set; } = 3;
    /// <summary>
    /// With seed 5 and a count of 3 the players have the seeds 5, 6 and 7.
    /// </summary>
    [Option("the luck of the first player; the others have the numbers after it", "N")] public int Seed { get; set; } = 1;
    [Option("how well they fight: 110 is as good as the computer with heroes of 110 % of the power", "PERCENT", Max = 300)] public int Skill { get; set; } = 100;
    [Option("also tells what each source gave and each purchase cost, and how battles go")] public bool Ledger { get; set; }
    [Option("threads that learn how battles go, when these have changed", "T", Max = 64)] public int Threads { get; set; } = 2;
    [Option("learns from a third of the battles, when these have changed")] public bool Rough { get; set; }

    /// <summary>
    /// Count, Ledger, Threads and Rough have no effect here, while Days becomes the limit within
    /// which the battle has to be reached.
    /// </summary>
    [Option("lets one player, such as the keen one, go on until battle N of the campaigns is next, and keeps him in the folder of --keep, to be played on with ./play --player FOLDER",
        "N")] public int Before { get; set; }
    [Option("where --before keeps the player", "FOLDER")] public string? Keep { get; set; }

    /// <summary>
    /// Has to be a name in the table below, because LiveUntil looks it up there.
    /// </summary>
    private const string Usual = "keen";
    /// <summary>
    /// The second number of each visit is its length in minutes: the keen player's three visits
    /// make 90 minutes a day.
    /// </summary>
    private static readonly PlayerHabits[] _players =
    [
        new("casual", [(19, 20)]),
        new("keen", [(8, 30), (13, 30), (20, 30)]),
        new("eager", [(18, 120)]),
        new("hoarder", [(12, 20), (20, 25)], Saves: true),
    ];

    public override int Run()
    {
        var content = GameContent.Load(Folders.Content);
        // Comes before the odds are fetched, as learning them can mean playing many battles and
        // this path does without them.
        if (Before > 0) return KeepOne(content);
        // Rough odds have a file of their own, so they never replace the exact ones.
        var odds = OddsTable.Get(content, Path.Combine(Folders.Root, "out", "economy", Rough ? "odds-rough.json" : "odds.json"), Threads, Rough);
        if (Ledger)
        {
            // The ratio is relative to the enemies, so it is multiplied by their power: 0.8
            // against 500 prints as 400.
            for (int i = 0; i < odds.Battles.Count; i++) Console.WriteLine($"battle {i + 1,2}: even at {odds.Battles[i].EvenRatio * odds.Battles[i].EnemyPower,5:0} power, {odds.Battles[i].Rounds:0.0} rounds");
            Console.WriteLine($"slope {odds.Slope}; {string.Join(" / ", odds.Losses.Select(row => string.Join(' ', row.Select(x => x.ToString("0.00")))))}");
        }
        foreach (var habits in _players.Where(player => Player == "" || player.Name == Player))
        {
            // Each player goes through all days before the next one is created.
            var players = Enumerable.Range(Seed, Count).Select(seed => { EconomyPlayer player = new(content, odds, habits, seed, Skill / 100.0); player.Play(Days); return player; }).ToList();
            Tell(habits, players, odds.Battles.Count);
        }
        TimeManager.SetTimeTravel(0, null);
        return 0;
    }

    private int KeepOne(GameContent content)
    {
        if (Keep is null) throw new CommandException("--before needs --keep FOLDER");
        // Refuses a folder with anything in it, so that no earlier player is overwritten. An empty
        // or missing folder will do.
        if (Directory.Exists(Keep) && Directory.EnumerateFileSystemEntries(Keep).Any()) throw new CommandException($"{Keep} holds something already");
        var player = LiveUntil(content, Before, Keep, DateTime.UtcNow, Player, Seed, Skill, Days);
        Console.WriteLine($"{(Player == "" ? Usual : Player)}, day {player.Age.TotalDays + 1:0}: " + string.Join(", ",
            player.Units.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(8).Select(hero => $"{hero.Id} {hero.GetPower()}")));
        return 0;
    }

    /// <summary>
    /// Plays a made-up player up to a battle of the campaigns, so that this battle is next and the heroes are those that people have by then. The player is played twice: only the first run shows how many days before the end the second one has to begin.
    /// </summary>
    /// <param name="folder">The folder in which the player's state is saved.</param>
    internal static EconomyPlayer LiveUntil(GameContent content, int battle, string folder, DateTime end, string name = "", int seed = 1, int skill = 100, int days = 365)
    {
        // These odds make nearly every fight a victory, so the player advances quickly and no
        // battles have to be learned.
        var (odds, habits) = (OddsTable.Always(content), Array.Find(_players, player => player.Name == (name == "" ? Usual : name))!);
        // Nothing is saved in this run, and if it fails to reach the battle it throws before the
        // folder is created.
        var age = Live(null, null).Age;
        Directory.CreateDirectory(folder);
        // The age is rounded up and one more day is added, so the life ends before the given
        // moment. With an age of 12.3 days and an end on the 20th, it starts at midnight on the
        // 6th and is over on the 18th. This relies on the same seed, habits and skill leading to
        // about the same age again.
        var player = Live(folder, end.Date.AddDays(-Math.Ceiling(age.TotalDays) - 1));
        player.Keep();
        TimeManager.SetTimeTravel(0, null);
        return player;

        EconomyPlayer Live(string? kept, DateTime? start)
        {
            EconomyPlayer player = new(content, odds, habits, seed, skill / 100.0, kept, start) { StopsBefore = battle };
            // Goes on day by day until the player reports that he has stopped before the battle,
            // or the days run out.
            for (var day = 0; day < days && !player.HasStopped; day++) player.PlayDay(day);
            return player.HasStopped ? player : throw new CommandException($"nobody came to battle {battle} within {days} days");
        }
    }

    private void Tell(PlayerHabits habits, List<EconomyPlayer> players, int battles)
    {
        double Mean(Func<EconomyPlayer, double> what) => players.Average(what);
        // Picks the players whose last report reaches the goal, then averages the first day on
        // which each did. If two of three got there on days 10 and 13, it gives "2 of 3 players,
        // on day 11.5".
        string DayOf(Func<DayReport, int> what, int all) => players.FindAll(p => what(p.Days[^1]) >= all) is { Count: > 0 } done
            ? $"{done.Count} of {players.Count} players, on day {done.Average(p => p.Days.First(day => what(day) >= all).Day):0.0}" : "nobody";
        Console.WriteLine($"\n{habits.Name}: {habits.Visits.Sum(visit => visit.Minutes)} minutes a day in {habits.Visits.Length} visits");
        Console.WriteLine("day  won stars heroes best5  power lvl | level stars rank steps |   gold  gems tickets tokens");
        // With 31 days the rows are 1 to 10, then 12, 14 and so on to 30, and 31, as the last day
        // is printed in any case.
        for (int day = 0; day < Days; day++)
        {
            // Later days differ less, so only every second one is printed.
            if (day >= 10 && day % 2 == 0 && day != Days - 1) continue;
            double Day(Func<DayReport, double> what) => players.Average(player => what(player.Days[day]));
            Console.WriteLine($"{day + 1,3} {Day(d => d.Won),4:0} {Day(d => d.CampaignStars),5:0} {Day(d => d.Heroes),5:0} {Day(d => d.BestFive),6:0} {Day(d => d.Power),6:0} {Day(d => d.PowerLevel),3:0} | {Day(d => d.Level),4:0.0} {Day(d => d.Stars),4:0.0} {Day(d => d.Rank),4:0.0} {Day(d => d.Steps),5:0} "
                + $"| {Day(d => d.Gold),6:0} {Day(d => d.Gems),5:0} {Day(d => d.Tickets),6:0} {Day(d => d.Tokens),6:0}");
        }
        Console.WriteLine($"fights {Mean(p => p.Fights):0}, won {Mean(p => p.Victories):0}, raids {Mean(p => p.Raids):0}, summons {Mean(p => p.Summons):0}; played {Mean(p => p.MinutesPlayed):0} minutes, {Mean(p => p.MinutesWithoutEnergy):0} more without energy; "
            + $"energy left after a visit {100 * Mean(p => p.EnergyLeft.Average()):0} %");
        // Divides the means rather than averaging each player's share, so whoever fights more
        // weighs more: 10 of 50 and 0 of 150 give 5 %, not 10 %.
        Console.WriteLine($"fights that improved nobody: {100 * Mean(p => p.FightsWithoutGain) / Mean(p => p.Fights):0} %, in the first hour {Mean(p => p.GainlessInFirstHour):0.0} of {Mean(p => p.FightsInFirstHour):0}; "
            + $"days without an improvement {Mean(p => p.Days.Count(day => day.Steps == 0)):0.0}, without a new victory, star or hero " + string.Join(" / ", players.Select(Quiet)));
        // Averages only over the players who got to a first at all, so a late one that a single
        // lucky player reached can look early.
        Console.WriteLine("minutes until: " + string.Join(", ", players.SelectMany(p => p.Firsts.Keys).Distinct()
            .Select(what => (what, Minutes: players.Where(p => p.Firsts.ContainsKey(what)).Average(p => p.Firsts[what]))).OrderBy(first => first.Minutes).Select(first => $"{first.what} {first.Minutes:0}")));
        // Here a player without an item counts as 0, unlike in the line above.
        Console.WriteLine("held at the end: " + string.Join(", ",
            players.SelectMany(p => p.Days[^1].Holdings.Keys).Distinct().Order().Select(name => $"{name} {Mean(p => p.Days[^1].Holdings.GetValueOrDefault(name)):0}")));
        // Whole division drops the rest: 42 battles give 5, 10 and so on up to 40.
        int[] milestones = [.. Enumerable.Range(1, battles / 5).Select(i => i * 5)];
        Console.WriteLine($"all battles won: {DayOf(day => day.Won, battles)}; all stars: {DayOf(day => day.CampaignStars, battles * 3)}");
        // Days are stored from 0 and printed from 1. The average covers only those who won, and a
        // question mark tells that some did not: victories on stored days 6 and 8 by two of three
        // players print as "8.0?".
        Console.WriteLine("day of victory: " + string.Join(", ", milestones.Select(battle => (battle, Won: players.FindAll(p => p.WonOnDay.ContainsKey(battle))))
            .Select(entry => entry.Won.Count == 0 ? $"{entry.battle} never" : $"{entry.battle} {entry.Won.Average(p => p.WonOnDay[entry.battle]) + 1:0.0}{(entry.Won.Count < players.Count ? "?" : "")}")));
        if (!Ledger) return;
        Console.WriteLine("on the first day, after minutes: won, energy, gold, gems, tickets, books, power level, steps of heroes");
        // Stops at the shortest record, so that each row has an entry from every player. Entry 0
        // stands for minute 10.
        for (int i = 0; i < players.Min(p => p.FirstDay.Count); i++)
            Console.WriteLine($"{(i + 1) * 10,4}: {Mean(p => p.FirstDay[i].Won),3:0} {Mean(p => p.FirstDay[i].Energy),5:0} {Mean(p => p.FirstDay[i].Gold),6:0} {Mean(p => p.FirstDay[i].Gems),5:0} "
                + $"{Mean(p => p.FirstDay[i].Tickets),4:0} {Mean(p => p.FirstDay[i].BookXp),6:0} {Mean(p => p.FirstDay[i].PowerLevel),4:0.0} {Mean(p => p.FirstDay[i].Steps),5:0}");
        // Lists each source that any player had. Whoever lacks it counts as 0, so 30 gold for one
        // of three players shows as 10.
        foreach (string source in players.SelectMany(p => p.Ledger.Keys).Distinct().Order())
            Console.WriteLine($"  {source}: " + string.Join(", ", players.SelectMany(p => p.Ledger.GetValueOrDefault(source)?.Keys ?? Enumerable.Empty<string>()).Distinct().Order()
                .Select(name => $"{name} {Mean(p => p.Ledger.GetValueOrDefault(source)?.GetValueOrDefault(name) ?? 0):0.#}")));
    }

    /// <summary>The days on which a player got neither stars nor a new hero.</summary>
    private static string Quiet(EconomyPlayer player)
    {
        // The first day has no day before it to compare heroes with, so there only the stars
        // decide.
        var days = player.Days.Where((day, i) => day.StarsToday == 0 && (i == 0 || day.Heroes == player.Days[i - 1].Heroes)).Select(day => day.Day).ToList();
        return $"{days.Count} ({string.Join(' ', days)})";
    }
}
