using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Battles as players meet them for the first time: with the heroes that made-up players have by then, and with the improvements that they have made.</summary>
public sealed class GrownHeroes
{
    /// <summary>In how many different orders each player's heroes are tried.</summary>
    private const int Orders = 3, MostDays = 12, Players = 5;

    private readonly Dictionary<int, List<(BattleConfiguration Battle, int Own, int Enemy)>> _battles = [];

    /// <param name="areNew">Whether the players take only what the game leads them to; others know how to get more.</param>
    /// <param name="numbers">The battles, counted from 1.</param>
    public GrownHeroes(GameContent content, bool areNew, IReadOnlyCollection<int> numbers)
    {
        var odds = OddsTable.Always(content);
        ContentBattles battles = new(content);
        for (var seed = 1; seed <= Players; seed++)
        {
            EconomyPlayer player = new(content, odds, new("", [(18, 120)], IsNew: areNew), seed, skill: 1);
            HashSet<int> met = [];
            player.FacesNewBattle += number =>
            {
                if (!numbers.Contains(number) || !met.Add(number)) return;
                // A hero whom the battle demands is taken along, however weak.
                var demanded = battles.Campaign[number - 1].requiredUnits ?? [];
                var heroes = player.Units.GetUnlockedUnits().OrderByDescending(hero => demanded.Contains(hero.Id)).ThenByDescending(hero => hero.GetPower())
                    .Take(battles.Campaign[number - 1].spawnpoints).ToArray();
                var (_, enemy) = battles.CreateCampaignBattleToDeploy(number, player.Units);
                for (var order = 0; order < Orders; order++)
                {
                    new Random(seed * Orders + order).Shuffle(heroes);
                    if (!_battles.TryGetValue(number, out var known)) _battles[number] = known = [];
                    known.Add((battles.CreateCampaignBattle(number, player.Units, [.. heroes], PlayerType.HumanAI), heroes.Sum(hero => hero.GetPower()), enemy));
                }
            };
            for (var day = 0; day < MostDays && met.Count < numbers.Count; day++) player.PlayDay(day);
        }
        TimeManager.SetTimeTravel(0, null);
    }

    public (BattleConfiguration Battle, int Own, int Enemy) Get(int number, int seed) => _battles[number][seed % _battles[number].Count];
}
