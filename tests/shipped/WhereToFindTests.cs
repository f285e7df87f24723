/*
 * Asks a new player's progression for the hints that help after a defeat or when a hero lacks
 * something. One test wants tips for each campaign battle, the other places to find what the first
 * heroes need.
 */
using KalnClient;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class WhereToFindTests
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    private readonly UserProgression _player = new LocalPlayer(_content, null).Progression;

    /// <summary>
    /// Battles are counted from zero in the question, but from one in the message.
    /// </summary>
    [Fact]
    public void EachLostBattleBringsAdvice() => Assert.Empty(
        from it in _content.Config.battles.campaigns.InOrder
        from battle in Enumerable.Range(0, it.Campaign.battles.Count)
        where _player.DefeatTipsUtilUtil.GetDefeatTips(new(battle, it.Type, it.Campaign.id)).Count == 0
        select $"{it.Campaign.id} {battle + 1}");

    /// <summary>The content gives new players what their heroes need.</summary>
    [Fact]
    public void TheFirstHeroesCanGrow()
    {
        foreach (IUnitModel hero in _player.UnitProgression.GetUnlockedUnits())
        {
            Assert.NotEmpty(Find(hero.Id, ResourceCategory.Shards));
            // One upgrade that can be found in a campaign battle is enough for each hero.
            Assert.Contains(hero.GetUpgrades(), upgrade => Find(upgrade.UpgradeId!, null).Exists(place => place.Source() is WhereToFind_CampaignBattleLocation_Data));
        }
    }

    /// <summary>
    /// The search adds to the list it is given, so each call starts with a new one.
    /// </summary>
    private List<WhereToFindData> Find(string reward, ResourceCategory? category)
    {
        List<WhereToFindData> places = [];
        _player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, reward, category, null);
        return places;
    }
}
