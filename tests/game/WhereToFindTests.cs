using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class WhereToFindTests
{
    /// <summary>The content gives new players what their heroes need.</summary>
    [Fact]
    public void TheFirstHeroesCanGrow()
    {
        UserProgression player = new LocalPlayer(GameContent.Load(Folders.Content), null).Progression;
        foreach (IUnitModel hero in player.UnitProgression.GetUnlockedUnits())
        {
            Assert.NotEmpty(Find(hero.Id, ResourceCategory.Shards));
            Assert.Contains(hero.GetUpgrades(), upgrade => Find(upgrade.UpgradeId!, null).Exists(place => place.Source() is WhereToFind_CampaignBattleLocation_Data));
        }

        List<WhereToFindData> Find(string reward, ResourceCategory? category)
        {
            List<WhereToFindData> places = [];
            player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, reward, category, null);
            return places;
        }
    }
}
