using Art;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Battles of five against five, drawn from all units of the content, on any of its boards.</summary>
/// <param name="level">The level of the units.</param>
/// <param name="equal">Whether both sides have the same units.</param>
/// <param name="always">A unit that fights on the first side in each battle.</param>
public sealed class MixedBattleSource : IBattleSource
{
    private const int Side = 5;

    private readonly ContentBattles _battles;
    private readonly int _level;
    private readonly bool _equal;
    private readonly string? _always;

    /// <exception cref="CommandException">Nobody in the content reaches the level.</exception>
    public MixedBattleSource(int level, bool equal = false, string? always = null)
    {
        var content = GameContent.Load(Folders.Content);
        var most = content.Config.units.abilityPowerCurve.active.Count;
        if (level > most) throw new CommandException($"the content's units have {most} levels at most");
        (_battles, _level, _equal, _always) = (new(content), level, equal, always);
    }

    public BattleConfiguration Create(int seed)
    {
        var random = new MersenneTwister(seed);
        var board = Draw(_battles.Boards);
        var side = DrawSide();
        if (_always is not null) side[0] = $"{_always}:{_level}";
        return _battles.CreateBattle(board, side, _equal ? side : DrawSide());

        List<string> DrawSide() => [.. Enumerable.Range(0, Side).Select(_ => $"{Draw(_battles.Fighters)}:{_level}")];
        string Draw(IReadOnlyList<string> from) => from[random.Next(from.Count - 1)];
    }
}

/// <summary>Battles as in <see cref="MixedBattleSource"/>, but between sides of the same power. They show which units' power is misjudged.</summary>
public sealed class EvenBattleSource : IBattleSource
{
    private const int Side = 5, MaxDifferencePct = 2;

    private readonly ContentBattles _battles;
    private readonly (string Id, int Power, bool IsHero)[] _fighters;

    public EvenBattleSource()
    {
        var content = GameContent.Load(Folders.Content);
        _battles = new(content);
        ContentPower power = new(content);
        _fighters = [.. _battles.Fighters.Select(id => content.Config.units.npc.ContainsKey(id) ? (id, power.OfEnemy(id), false) : (id, power.OfHero(id), true))];
    }

    public BattleConfiguration Create(int seed)
    {
        var random = new MersenneTwister(seed);
        var first = DrawSide();
        while (true)
        {
            var second = DrawSide();
            // The numbers of heroes have to be equal too, because enemies are stronger than heroes of the same power.
            if (first.Heroes == second.Heroes && Math.Abs(first.Power - second.Power) * 100 <= first.Power * MaxDifferencePct)
                return _battles.CreateBattle(_battles.Boards[random.Next(_battles.Boards.Count - 1)], first.Ids, second.Ids);
        }

        (List<string> Ids, int Power, int Heroes) DrawSide()
        {
            var units = Enumerable.Range(0, Side).Select(_ => _fighters[random.Next(_fighters.Length - 1)]).ToList();
            return (units.ConvertAll(unit => unit.Id), units.Sum(unit => unit.Power), units.Count(unit => unit.IsHero));
        }
    }
}

/// <summary>The battles of the campaigns, one after the other.</summary>
/// <param name="level">The level of heroes that are drawn.</param>
public sealed class ContentBattleSource(int level = 1) : IBattleSource
{
    public GameContent Content { get; } = Load();

    private static GameContent Load()
    {
        var content = GameContent.Load(Folders.Content);
        Looks.Know(content.Config.units);
        return content;
    }

    /// <summary>The number of battles in all campaigns.</summary>
    public int Count => new ContentBattles(Content).Campaign.Count;

    /// <summary>How fast a battle, counted from 1, has to be won for a bonus.</summary>
    public ILightningVictory GetLightningVictory(int number) => new CampaignLightningVictory([new ContentBattles(Content).Campaign[number - 1]]);

    /// <summary>The battles to fight, counted from 1; empty for all.</summary>
    public IReadOnlyList<int> Only { get; init; } = [];

    /// <summary>The players whose heroes fight; without them the heroes that everybody has by that battle.</summary>
    public GrownHeroes? Players { get; set; }

    /// <summary>The number of the battle for a seed, counted from 1.</summary>
    public int NumberOf(int seed) => Only.Count > 0 ? Only[Math.Abs(seed % Only.Count)] : Math.Abs(seed % Count) + 1;

    private int CountOfNumbers => Only.Count > 0 ? Only.Count : Count;

    /// <summary>What players are told before a battle, with the heroes that they have by then: the difficulty from 0, easy, to 3, and the power of both sides.</summary>
    /// <param name="number">The battle, counted from 1.</param>
    /// <param name="seed">Chooses the player, if there are several.</param>
    public (int Difficulty, int Own, int Enemy) GetAnnouncedDifficulty(int number, int seed)
    {
        ContentBattles battles = new(Content);
        if (Players?.Get(number, seed / CountOfNumbers) is { } met)
            return (ContentBattles.CreateUnitProgression(Content, new UnitProgressionData()).GetDifficultyIndexForPower(met.Enemy * battles.Campaign[number - 1].difficultyMultiplier / 100, met.Own), met.Own, met.Enemy);
        var (heroes, upgrades, power) = battles.GetExpectedHeroes(number);
        var (_, units, enemyPower) = battles.CreateCampaignBattleToDeploy(number, heroes, upgrades);
        return (units.GetDifficultyIndexForPower(enemyPower * battles.Campaign[number - 1].difficultyMultiplier / 100, power), power, enemyPower);
    }

    public BattleConfiguration Create(int seed)
    {
        int number = NumberOf(seed);
        if (Players is not null) return Players.Get(number, seed / CountOfNumbers).Battle;
        ContentBattles battles = new(Content);
        var (heroes, upgrades, _) = battles.GetExpectedHeroes(number);
        var line = heroes.Take(battles.Campaign[number - 1].spawnpoints).ToArray();
        new Random(seed).Shuffle(line);
        return battles.CreateCampaignBattle(number, line, PlayerType.HumanAI, upgrades);
    }

    /// <summary>Makes a battle for a person, with the heroes that players have by then. From the third battle on the person chooses the heroes.</summary>
    /// <param name="number">The battle, counted from 1.</param>
    public (BattleConfiguration Battle, BattleDeployment? Deployment) CreateToPlay(int number)
    {
        var battles = new ContentBattles(Content);
        if (!battles.IsDeploymentUnlocked(number)) return (CreateExpected(number, PlayerType.Human), null);
        var (heroes, upgrades, _) = battles.GetExpectedHeroes(number);
        var (battle, units, enemyPower) = battles.CreateCampaignBattleToDeploy(number, heroes, upgrades);
        return (battle, new(units, heroes.ConvertAll(hero => UnitNamingConventions.GetUnitIdWithoutLevel(hero)), battles.Campaign[number - 1].spawnpoints, enemyPower));
    }

    /// <summary>Makes a battle for a person with their own heroes. Those who fought last are proposed again; in the first battles the strongest fight.</summary>
    /// <param name="number">The battle, counted from 1.</param>
    /// <param name="lineup">The ids of the heroes who fought last.</param>
    public (BattleConfiguration Battle, BattleDeployment? Deployment) CreateToPlay(int number, IUnitProgression units, IReadOnlyList<string> lineup)
    {
        ContentBattles battles = new(Content);
        var places = battles.Campaign[number - 1].spawnpoints;
        var heroes = units.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).ToList();
        if (!battles.IsDeploymentUnlocked(number)) return (battles.CreateCampaignBattle(number, units, [.. heroes.Take(places)], PlayerType.Human), null);
        var (battle, enemyPower) = battles.CreateCampaignBattleToDeploy(number, units);
        return (battle, new(units, [.. heroes.OrderBy(hero => !lineup.Contains(hero.Id)).Select(hero => hero.Id)], places, enemyPower));
    }

    /// <summary>Makes a campaign battle with any heroes.</summary>
    /// <param name="number">The battle, counted from 1.</param>
    /// <param name="random">Draws the heroes.</param>
    /// <param name="player">Whether a person or the computer leads the heroes.</param>
    public BattleConfiguration Create(int number, MersenneTwister random, PlayerType player)
    {
        var battles = new ContentBattles(Content);
        return battles.CreateCampaignBattle(number, Draw(random, battles.Campaign[number - 1].spawnpoints).Select(id => $"{id}:{level}"), player);
    }

    /// <summary>Makes a battle between any units.</summary>
    /// <param name="board">The board, counted from 1; after the last one it begins again.</param>
    public BattleConfiguration Create(int board, IReadOnlyList<string> heroes, IReadOnlyList<string> enemies, PlayerType player)
    {
        var battles = new ContentBattles(Content);
        if (heroes.Concat(enemies).FirstOrDefault(id => !battles.Fighters.Contains(UnitNamingConventions.GetUnitIdWithoutLevel(id))) is { } unknown)
            throw new CommandException($"there is no fighter '{unknown}'");
        foreach (var id in heroes.Concat(enemies).Where(it => it.Contains(':')))
        {
            var (name, level) = (UnitNamingConventions.GetUnitIdWithoutLevel(id), id.Split(':')[1]);
            var most = Content.Config.units.npc.TryGetValue(name, out var enemy) ? enemy.stats.Count : Content.Config.units.abilityPowerCurve.active.Count;
            if (!int.TryParse(level, out var number) || number < 1 || number > most) throw new CommandException($"{name} has the levels 1 to {most}, not '{level}'");
        }
        return battles.CreateBattle(battles.Boards[(board - 1) % battles.Boards.Count], heroes, enemies, player);
    }

    private List<string> Draw(MersenneTwister random, int count)
    {
        var heroes = Content.Config.units.lineup.Keys.ToList();
        return [.. Enumerable.Range(0, count).Select(_ =>
        {
            var i = random.Next(heroes.Count - 1);
            var hero = heroes[i];
            heroes.RemoveAt(i);
            return hero;
        })];
    }

    private BattleConfiguration CreateExpected(int number, PlayerType player)
    {
        var battles = new ContentBattles(Content);
        var (heroes, upgrades, _) = battles.GetExpectedHeroes(number);
        return battles.CreateCampaignBattle(number, heroes.Take(battles.Campaign[number - 1].spawnpoints), player, upgrades);
    }
}
