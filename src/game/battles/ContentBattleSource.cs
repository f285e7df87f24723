using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Battles of the content: the campaign's, one after the other, with heroes drawn for them.</summary>
public sealed class ContentBattleSource(int level) : IBattleSource
{
    readonly GameContent _content = GameContent.Load(Folders.Content);

    public BattleConfiguration Create(int seed)
    {
        var random = new MersenneTwister(seed);
        var battles = new ContentBattles(_content);
        var number = Math.Abs(seed % battles.Campaign.Count) + 1;
        var heroes = _content.Config.units.lineup.Keys.ToList();
        var own = Enumerable.Range(0, battles.Campaign[number - 1].spawnpoints).Select(_ =>
        {
            var i = random.Next(heroes.Count - 1);
            var hero = heroes[i];
            heroes.RemoveAt(i);
            return $"{hero}:{level}";
        }).ToList();
        return battles.CreateCampaignBattle(number, own, PlayerType.AI);
    }
}
