/*
 * Gives developers one button or named state for each situation of the popups about missing
 * things. Controls look for a category and id typed by hand. States first prepare the player,
 * mostly through Hero, and then open a popup through the command executor or the menus. The
 * preparation changes the player's progress and resources, so what one state did can still be
 * there for the next.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>For developers: opens the popups that tell where to find or how to craft missing things.</summary>
internal sealed class WhereToFindPage : MenuPage
{
    internal const string Shards = "Shards", Upgrade = "Upgrade", Gold = "Gold", Orb = "Orb", Nowhere = "Nowhere", Later = "Later", Craft = "Craft", NoParts = "NoParts", Honour = "Honour", Tried = "Tried", TriedOften = "Tried too often", Hunt = "While a hunt is on";

    /// <summary>
    /// Holds the value of the enum, not its position in the list. The choice control converts in
    /// both directions, because values need not run from zero without gaps.
    /// </summary>
    private int _category = (int)ResourceCategory.Shards;
    private string _id = "sarmaAlmoric";

    public override string Name => "wheretofind";

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("What is looked for", Enum.GetNames<ResourceCategory>(), () => Array.IndexOf(Enum.GetValues<ResourceCategory>(), (ResourceCategory)_category), to => _category = (int)Enum.GetValues<ResourceCategory>()[to]),
        new DebugInput("Its id", () => _id, to => _id = to),
        new DebugButton("Look for it", () => MadeUp.Menus.viewCommandExecutor.ShowWhereToFindResourcePopup(MadeUp.Menus.Player.UnitProgression.GetUnlockedUnits()[0], (ResourceCategory)_category, _id.Trim())),
    ];

    /// <summary>
    /// The names are the constants above, so other code can refer to a state without repeating its
    /// text.
    /// </summary>
    protected override (string Name, Action<MenuSystems> Open)[] States =>
    [
        (Shards, menus => Find(menus, ResourceCategory.Shards, Hero(menus).Id)),
        (Tried, menus => Try(menus, 1)),
        (TriedOften, menus => Try(menus, int.MaxValue)),
        (Upgrade, menus =>
        {
            // Called for what it does, not for its result: FindMissing needs the grown player, and
            // the popup opens over the home screen.
            Hero(menus);
            var (hero, missing, _) = FindMissing(menus.Player);
            menus.viewCommandExecutor.ShowApplyUnitUpgradePopup(hero, missing);
        }),
        (Gold, menus => Find(menus, ResourceCategory.Global, ResourceType.gold.ToConfigString())),
        (Orb, menus => Find(menus, ResourceCategory.heroAscensionOrbRare, "Dominion")),
        (Craft, menus => Make(menus, 20)),
        (NoParts, menus => Make(menus, 1)),
        (Honour, menus =>
        {
            Hero(menus);
            menus.honorYourHeroes.Get()!.Show(0, [.. menus.Player.UnitProgression.GetUnlockedUnits().Take(5)], hero => menus.honorYourHeroes.Get()!.AnimateHide());
        }),
        (Hunt, menus =>
        {
            Hero(menus);
            // The event must have begun before the popup gathers its places, or the hunt would not
            // be among them.
            MadeUpPlayer.BeginLiveEvent(Player, "greatHunt");
            menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.summoningToken.ToConfigString());
        }),
        (Nowhere, menus => Find(menus, ResourceCategory.Global, ResourceType.guildWarToken.ToConfigString())),
        (Later, menus =>
        {
            Hero(menus);
            menus.viewCommandExecutor.ShowWhereToFindUpgradePopup(menus.Player.UpgradeProgression.GetUpgrade("upgHpL015"), () => { });
        }),
    ];

    /// <summary>Opens the places of an elite battle after some of its daily attempts are used up.</summary>
    private void Try(MenuSystems menus, int times)
    {
        Hero(menus);
        var campaign = menus.Player.campaignProgressions.GetCampaigns(CampaignType.Elite)!.Values.First();
        // The campaign is unlocked and its battles marked as reached first, because the search for
        // a hero below accepts only elite battles that are reached.
        menus.viewCommandExecutor.CheatCampaignUnlock(CampaignType.Elite, campaign.CampaignId);
        campaign.MarkAllPendingLocationsAsReached();
        // Stops at the wanted number or when no attempt can be paid for, whichever comes first.
        // With 1 a single attempt goes, and int.MaxValue uses up all that can be spent.
        for (var i = 0; i < times && campaign.GetTokenProgression(0)!.CanSpendDefaultAmount(); i++) campaign.GetTokenProgression(0)!.SpendDefaultAmount();
        var places = menus.Player.whereToFindUtil;
        // Takes a hero whose shards such a battle gives. If there is none, First throws and the
        // state does not open.
        var hero = menus.Player.UnitProgression.GetAllUnits().First(
            unit => places.GetLocationsForRewardId(unit.Id, ResourceCategory.Shards).Exists(it => it is { CampaignType: CampaignType.Elite, IsReached: true }));
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(hero, ResourceCategory.Shards, hero.Id);
    }

    /// <summary>Opens the recipe of a resource that the first ability of a hero needs next.</summary>
    private void Make(MenuSystems menus, int parts)
    {
        var (hero, resources) = (Hero(menus), menus.Player.resourceProgression);
        // Costs without a recipe are passed over, as there would be nothing to craft.
        var cost = hero.AbilityUpgradeCosts(true).Resources.Find(it => resources.CanCraft(it) is not NoRecipeCraftResourceResult);
        // Takes away all the player owns of the resource, so that it is really missing.
        resources.ReduceResourceLocally(cost.Category, cost.Id!, resources.GetResourceAmount(cost.Category, cost.Id!));
        // Tops up each ingredient by the difference, so that the player ends with the given number
        // of parts: with 7 owned, 20 parts add 13, while 1 part gives -6.
        foreach (var part in resources.GetCraftIngredients(cost with { Amount = 1 })) resources.AddResourceLocally(part.ResourceAmount with { Amount = parts - part.OwnedAmount });
        menus.viewCommandExecutor.ShowCraftResourcesPopup(cost.Category, cost.Id!, ShowWhereToFindPopupCommand.WhereToFindOrigin.ForAbility(hero, true));
    }

    /// <summary>Finds the first upgrade that a hero lacks and a raid can bring.</summary>
    internal static (IUnitModel Hero, UnitUpgrade Upgrade, CampaignBattleRewardLocation Battle) FindMissing(UserProgression player)
    {
        // Heroes and upgrades are tried in their own order, and the first match ends the search.
        // An upgrade counts only if it is neither applied nor owned and at least one battle for it
        // can be raided.
        foreach (var hero in player.UnitProgression.GetUnlockedUnits())
            foreach (var upgrade in hero.GetUpgrades())
                if (!upgrade.Applied && !player.UpgradeProgression.HasUpgrade(upgrade.UpgradeId!) && player.whereToFindUtil.GetLocationsForRewardId(upgrade.UpgradeId!, null).Find(CanBeRaided) is { } battle)
                    return (hero, upgrade, battle);
        // Callers can rely on a full result, as a player who lacks nothing raises an error instead
        // of giving nulls.
        throw new InvalidOperationException("Nobody lacks anything.");

        // A campaign the player does not have gives null, which is not true, so its battles do not
        // count.
        bool CanBeRaided(CampaignBattleRewardLocation it) => player.campaignProgressions.GetCampaign(it.CampaignType, it.CampaignId)?.IsRaidEnabledForLocation(it.LocationIndex) == true;
    }

    private IUnitModel Hero(MenuSystems menus)
    {
        // The growth comes before the heroes are read, so the first unlocked one is taken from the
        // player as changed.
        Grow(20);
        menus.viewCommandExecutor.ToHome(false);
        return menus.Player.UnitProgression.GetUnlockedUnits()[0];
    }

    /// <summary>
    /// The hero is an argument, so the player is prepared and home is shown before the popup opens.
    /// </summary>
    private void Find(MenuSystems menus, ResourceCategory category, string id) => menus.viewCommandExecutor.ShowWhereToFindResourcePopup(Hero(menus), category, id);
}
