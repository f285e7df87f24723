/*
 * Asks a player's whereToFindUtil where a reward can be had, and checks which kinds of place it
 * names. The tests bring the player into some state, go through Find, and then look at the Source
 * of each place, whose type tells a shop offer from a reward of the arena, the guild boss or the
 * beach.
 */
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class WhereToFindTests
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    /// <summary>
    /// xUnit makes a new instance for each case, so each begins with a fresh player, while the
    /// static content is loaded once for all of them.
    /// </summary>
    private readonly UserProgression _player = new LocalPlayer(_content, null).Progression;

    /// <summary>All orbs and tokens of an alliance are called alike, whatever their rarity.</summary>
    [Theory]
    [InlineData(ResourceCategory.heroAscensionOrbUncommon, "Dominion", "buyHero buyRise")]
    [InlineData(ResourceCategory.heroAscensionOrbLegendary, "Dominion", "")]
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", "buyDaily buyTraining")]
    [InlineData(ResourceCategory.abilityTokenLegendary, "Chaos", "")]
    public void AChestIsNamedForWhatItHoldsNow(ResourceCategory sought, string alliance, string chests) => Assert.Equal(
        chests, string.Join(" ", Find(alliance, sought).Select(place => place.Source()).OfType<WhereToFind_OfferLocation_Data>().Where(place => place.ShopProductWhereToFindResult.shopProduct is ChestShopProduct)
            .Select(place => place.OfferId).Order(StringComparer.Ordinal)));

    /// <summary>Also before these open.</summary>
    [Theory, InlineData(ResourceCategory.heroAscensionOrbUncommon, true), InlineData(ResourceCategory.heroAscensionOrbLegendary, false)]
    public void TheArenaAndTheGuildBossAreNamedForOrbsThatTheyGive(ResourceCategory sought, bool isGiven)
    {
        List<IWhereToFindData> places = Find("Dominion", sought).ConvertAll(place => place.Source());
        // One flag stands for both places: either both are named or neither is.
        Assert.Equal((isGiven, isGiven), (places.Exists(place => place is WhereToFind_PvpGeneralRewardLocation_Data), places.Exists(place => place is WhereToFind_GuildBossGeneralRewardLocation_Data)));
    }

    /// <summary>Each track has one chest with each kind of forge tokens.</summary>
    [Fact]
    public void OpenedChestsBringNothingMore()
    {
        // All tracks are moved on before asking, since each has its own chest of either kind and
        // one left untouched could still hold an Uncommon one.
        for (int track = 0; track < _player.TreasureBeachProgression.GetConfig().tracks.Count; track++) _player.TreasureBeachProgression.CheatToState(track, 0, 1, 0);
        Assert.Equal((false, true), (HasChests("Uncommon"), HasChests("Rare")));

        // Single throws unless exactly one beach place is found, so a kind whose chests are gone
        // must still be listed, only with HasChests false.
        bool HasChests(string rarity) => Find(rarity, ResourceCategory.ItemAscensionResource).Select(place => place.Source()).OfType<WhereToFind_TreasureBeachGeneralRewardLocation_Data>().Single().HasChests;
    }

    /// <summary>Whose shards it always has can be known before it opens.</summary>
    [Fact]
    public void TheEldersAreNamedForWhatTheySell()
    {
        LocalPlayer player = new(_content, null);
        MadeUpPlayer.WinBattles(player, 16);
        string hero = _content.Config.globalValues.featuredHeroes!["elderShopMerchant"];
        // The two hints take turns: (true, false) while the shop is closed, (false, true) once it
        // is unlocked and its products are updated. The general hint has to go when the offer
        // comes.
        Assert.Equal((true, false), (Find(hero, ResourceCategory.Shards, player.Progression).Exists(place => place.Source() is WhereToFind_ElderShopLocation_Data), IsSold()));
        player.Progression.FeatureUnlocker.UnlockElderShopLocally();
        player.Progression.productsProgression.ForceUpdateMerchantProducts("elderShop");
        player.Services.Settle();
        Assert.Equal((false, true), (Find(hero, ResourceCategory.Shards, player.Progression).Exists(place => place.Source() is WhereToFind_ElderShopLocation_Data), IsSold()));

        bool IsSold() => Find(hero, ResourceCategory.Shards, player.Progression).Exists(
            place => place.Source() is WhereToFind_OfferLocation_Data { ShopProductWhereToFindResult: { displayLocation: "elderShopMerchant", WhereToFindLocationConfig: not null } });
    }

    /// <summary>
    /// The reward is an alliance, a rarity or a hero, depending on the category. Without a player,
    /// the one of this test instance is asked.
    /// </summary>
    private List<WhereToFindData> Find(string reward, ResourceCategory? category, UserProgression? player = null)
    {
        List<WhereToFindData> places = [];
        (player ?? _player).whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, reward, category, null);
        return places;
    }
}
