using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln;

/// <summary>How hard a campaign battle is for heroes of any power, learned from battles that the computer played.</summary>
public sealed class BattleOdds
{
    /// <summary>How many times the enemies' power the heroes need in order to win half of the battles.</summary>
    public double EvenRatio;
    public double Rounds, Kills, RangedKills, Abilities, Healing;
    public int Enemies, EnemyPower, Heroes;
    /// <summary>A hash of the battle and its enemies; the odds are learned again when it changes.</summary>
    public string Version = "";
}

/// <summary>The odds of all battles. They are learned once and saved until abilities, heroes or the battle itself change.</summary>
public sealed class OddsTable
{
    /// <summary>How many times each battle is played at each strength, for exact or rough odds.</summary>
    private const int ManySamples = 6, FewSamples = 2;
    /// <summary>The levels of heroes that are tried, as factors of the level at which the battle should be even.</summary>
    private static readonly double[] _strengths = [0.6, 0.75, 0.9, 1, 1.15, 1.3];
    private const double UsualRatio = 0.7;
    private const int MostLevels = 30;
    /// <summary>The margins at which the rows of <see cref="Losses"/> end. The first rows are for close battles, the others for battles that the heroes have outgrown.</summary>
    private static readonly double[] _margins = [0, 1, 2, 3, 4, 5, 6.5, 8, 10, 13, 17];
    private const int CloseRows = 6, OutgrownPerSample = 120;

    public string Version = "";
    /// <summary>How fast the odds change with the heroes' power.</summary>
    public double Slope;
    /// <summary>For each row of margins how often no hero, one hero, and more heroes fell in a victory.</summary>
    public List<double[]> Losses = [];
    public List<BattleOdds> Battles = [];

    /// <summary>How likely a victory is: 0 when the battle is even, and with each 1 more there are 2.7 times as many victories for each defeat.</summary>
    public double Margin(int battle, double power) => Slope * (Math.Log(power / Battles[battle].EnemyPower) - Math.Log(Battles[battle].EvenRatio));

    /// <summary>Draws how many heroes fall in a victory; 2 stands for more than one.</summary>
    public int DrawLosses(double margin, Random random)
    {
        double[] shares = Losses[Bin(margin)];
        double roll = random.NextDouble();
        return roll < shares[0] ? 0 : roll < shares[0] + shares[1] ? 1 : 2;
    }

    private static int Bin(double margin) => _margins.Count(end => margin >= end);

    public static OddsTable Get(GameContent content, string file, int threads, bool isRough = false)
    {
        var battles = new ContentBattles(content);
        var units = content.Config.units;
        string version = Hash((object[])[units.abilities, units.lineup.Select(hero => (hero.Key, hero.Value.stats, hero.Value.weapons, hero.Value.activeAbilities, hero.Value.passiveAbilities))]);
        var versions = battles.Campaign.Select(battle => Hash((object?[])
        [
            battle.boardId, battle.spawnpoints, battle.spawnPointsSet, battle.units, battle.boss,
            battle.units.SelectMany(side => side).Select(unit => units.npc.GetValueOrDefault(UnitNamingConventions.GetUnitIdWithoutLevel(unit))),
        ])).ToList();
        var known = File.Exists(file) ? JsonConvert.DeserializeObject<OddsTable>(File.ReadAllText(file)) : null;
        if (known?.Version != version) known = null;
        // Only the changed battles are played again: they tell nothing new about the others.
        var odds = versions.Select((version, i) => known?.Battles.Find(battle => battle.Version == version && battle.EnemyPower == battles.GetEnemyPower(i + 1))).ToList();
        int[] changed = [.. Enumerable.Range(0, versions.Count).Where(battle => odds[battle] is null)];
        if (known is not null && changed.Length == 0 && known.Battles.Count == versions.Count && known.Losses.Count > _margins.Length) return known;
        var samples = isRough ? FewSamples : ManySamples;
        if (changed.Length > 0) Console.Error.WriteLine($"learning how battles go, from {changed.Length * samples * _strengths.Length} of them");
        var table = Learn(battles, changed, threads, samples, known);
        for (var i = 0; i < changed.Length; i++) (odds[changed[i]] = table.Battles[i]).Version = versions[changed[i]];
        (table.Version, table.Battles) = (version, odds.ConvertAll(battle => battle!));
        if (table.Losses.Count <= _margins.Length) table.LearnOutgrown(battles, threads, samples * OutgrownPerSample);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, JsonConvert.SerializeObject(table, Formatting.Indented));
        return table;
    }

    /// <summary>Odds for a player who wins all battles, mostly without losing a hero. They need no learning.</summary>
    public static OddsTable Always(GameContent content)
    {
        ContentPower power = new(content);
        return new()
        {
            Slope = 10, Losses = [.. Enumerable.Repeat((double[])[0.7, 0.25, 0.05], _margins.Length + 1)],
            Battles = new ContentBattles(content).Campaign.Select(battle => battle.units.Sum(units => units.Count) is var enemies
                ? new BattleOdds { EvenRatio = 0.01, Rounds = 4, Kills = enemies, RangedKills = 2, Abilities = 3, Enemies = enemies, EnemyPower = power.OfEnemies(battle), Heroes = battle.spawnpoints } : null).ToList(),
        };
    }

    private static string Hash(object what) => Convert.ToHexString(System.Security.Cryptography.MD5.HashData(System.Text.Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(what))));

    private sealed record Sample(int Battle, int Power, int EnemyPower, bool Won, int Rounds, int Fallen, int Kills, int RangedKills, int Abilities, int Healing, int Enemies, int Heroes);

    /// <param name="numbers">The battles to play, counted from 0.</param>
    /// <param name="known">The earlier table, for the battles that have not changed.</param>
    private static OddsTable Learn(ContentBattles battles, int[] numbers, int threads, int perStrength, OddsTable? known)
    {
        var levels = numbers.Select(battle => new Lazy<int>(() => FindLevel(battles, battle, UsualRatio))).ToList();
        return Fit(PlayAll(numbers.Length * perStrength * _strengths.Length, threads, i =>
        {
            var place = i / (perStrength * _strengths.Length);
            return Play(battles, numbers[place], Math.Clamp((int)Math.Round(levels[place].Value * _strengths[i % _strengths.Length]), 1, MostLevels), i);
        }), numbers, known);
    }

    /// <summary>Learns how many heroes fall when they are far stronger than the enemies: only that tells when players get the third star.</summary>
    private void LearnOutgrown(ContentBattles battles, int threads, int count)
    {
        Console.Error.WriteLine($"learning how battles go for heroes who have outgrown them, from {count} of them");
        var victories = PlayAll(count, threads, i =>
        {
            var battle = i * Battles.Count / count;
            var margin = _margins[CloseRows - 1 + i % (_margins.Length + 1 - CloseRows)];
            return Play(battles, battle, FindLevel(battles, battle, Battles[battle].EvenRatio * Math.Exp(margin / Slope)), i);
        }).Where(sample => sample.Won).ToLookup(sample => Bin(Margin(sample.Battle, sample.Power)));
        Losses = Losses[..CloseRows];
        for (int bin = CloseRows; bin <= _margins.Length; bin++) Losses.Add(victories.Contains(bin) ? Shares([.. victories[bin]]) : Losses[^1]);
    }

    private static double[] Shares(List<Sample> victories) => [.. Enumerable.Range(0, 3).Select(fallen => (victories.Count(sample => Math.Min(sample.Fallen, 2) == fallen) + 0.3) / (victories.Count + 0.9))];

    private static List<Sample> PlayAll(int count, int threads, Func<int, Sample?> play)
    {
        var samples = new Sample?[count];
        int next = -1;
        var workers = Enumerable.Range(0, threads).Select(_ => new Thread(() =>
        {
            while (Interlocked.Increment(ref next) is var i && i < count) samples[i] = play(i);
        }, 16 << 20)).ToList();
        workers.ForEach(worker => worker.Start());
        workers.ForEach(worker => worker.Join());
        return [.. samples.OfType<Sample>()];
    }

    /// <param name="level">The level of the heroes.</param>
    private static (BattleConfiguration Battle, int Power, int EnemyPower) Create(ContentBattles battles, int battle, int level)
    {
        int places = battles.Campaign[battle].spawnpoints;
        var heroes = battles.GetExpectedHeroes(battle + 1).Heroes.Take(places).Select(hero => $"{hero.Split(':')[0]}:{level}");
        // Heroes of level 3 have about 6 upgrades, and 6 more with each third level after it.
        var configuration = battles.CreateCampaignBattle(battle + 1, heroes, PlayerType.AI, Math.Min(level * 2 - 1, 47));
        var power = configuration.PredefinedUnits.Where(entry => configuration.Player.Players[entry.Id].TeamId == TeamId.Team1_Default)
            .Sum(entry => entry.Units.Sum(unit => configuration.Units.Find(known => known.Id == unit.UnitId)?.Power ?? 0));
        return (configuration, power, battles.GetEnemyPower(battle + 1));
    }

    /// <summary>Finds the level at which heroes have a certain multiple of their enemies' power.</summary>
    private static int FindLevel(ContentBattles battles, int battle, double ratio)
    {
        for (var level = 1; level < MostLevels; level++)
            if (Create(battles, battle, level) is var (_, own, enemy) && own > enemy * ratio) return level;
        return MostLevels;
    }

    private static Sample? Play(ContentBattles battles, int battle, int level, int seed)
    {
        var (configuration, power, enemyPower) = Create(battles, battle, level);
        try
        {
            KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
            runner.Initialize(configuration, seed, null, new() { RecordReplay = false, AddInputInterceptor = false }, new NullLogger());
            var state = runner.Match.GetState();
            runner.Services.Random.AddListener(null);
            runner.StartMatch();
            int Turns() => state.GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]);
            while (!state.IsMatchFinished() && Turns() < 60)
            {
                var steps = runner.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId());
                while (steps.MoveNext()) { }
            }
            var player = state.GetAllWith<PlayerComponent>().Select(entity => entity.GetComponent<PlayerComponent>()).First(component => component.TeamId == TeamId.Team1_Default);
            // Statistics are only kept for people.
            player.Type = PlayerType.Human;
            var won = state.IsMatchFinished() && state.Get(state.GetMatch().WinnerId)?.GetPlayerComponent()?.TeamId == TeamId.Team1_Default;
            BattleStatisticQuery statistics = new(state, runner, new NullLogger(), GameMode.Campaign, useCache: true);
            int ranged = statistics.GetAmountOfUnitsDefeatedByRangedAttacks();
            return new(
                battle, power, enemyPower, won, (Turns() + 1) / 2, statistics.GetAmountOfMainUnitsDeadOfPlayer(), statistics.GetAmountOfUnitsDefeatedByUnitsAndMachines((List<IUnitFilter>)[]), ranged,
                statistics.GetAmountOfAbilitiesUsedByUnitsAndMachines([]), statistics.GetTotalAmountUnitsGotHealed(), battles.Campaign[battle].units.Sum(units => units.Count), battles.Campaign[battle].spawnpoints);
        }
        catch (Exception e) when (e is InvalidOperationException or NullReferenceException or ArgumentException or KeyNotFoundException)
        {
            Console.Error.WriteLine($"battle {battle + 1}, seed {seed}: {e.Message}");
            return null;
        }
    }

    /// <summary>Fits one slope for all battles, and for each battle the power at which it is even. With few samples a battle is drawn towards the average one.</summary>
    private static OddsTable Fit(List<Sample> samples, int[] numbers, OddsTable? known)
    {
        var groups = numbers.Select(battle => samples.FindAll(sample => sample.Battle == battle)).ToList();
        var (slope, evens, best) = (1.0, new double[numbers.Length], double.MinValue);
        for (double k = known?.Slope ?? 2; k <= (known?.Slope ?? 20); k += 0.5)
        {
            var found = groups.ConvertAll(group => Enumerable.Range(-30, 61).Select(i => i * 0.05).Select(even => (even, Likelihood: Likelihood(group, k, even))).MaxBy(entry => entry.Likelihood));
            if (found.Sum(entry => entry.Likelihood) is var sum && sum <= best) continue;
            (slope, evens, best) = (k, [.. found.Select(entry => entry.even)], sum);
        }
        OddsTable table = new() { Slope = slope };
        for (int battle = 0; battle < numbers.Length; battle++)
        {
            var won = groups[battle].FindAll(sample => sample.Won) is { Count: > 0 } victories ? victories : groups[battle];
            table.Battles.Add(new()
            {
                EvenRatio = Math.Exp(evens[battle]), EnemyPower = groups[battle][0].EnemyPower, Enemies = groups[battle][0].Enemies, Heroes = groups[battle][0].Heroes,
                Rounds = won.Average(sample => sample.Rounds), Kills = won.Average(sample => sample.Kills), RangedKills = won.Average(sample => sample.RangedKills),
                Abilities = won.Average(sample => sample.Abilities), Healing = won.Average(sample => sample.Healing),
            });
        }
        if (known is not null)
        {
            table.Losses = known.Losses;
            return table;
        }
        var margins = samples.Where(sample => sample.Won).ToLookup(sample => Bin(table.Margin(Array.IndexOf(numbers, sample.Battle), sample.Power)));
        for (int bin = 0; bin < CloseRows; bin++) table.Losses.Add(Shares([.. margins[bin]]));
        return table;

        static double Likelihood(List<Sample> group, double k, double even) => -even * even * 0.5 - group.Sum(
            sample => Math.Log(1 + Math.Exp(-(sample.Won ? 1 : -1) * k * (Math.Log((double)sample.Power / sample.EnemyPower) - even))));
    }
}
