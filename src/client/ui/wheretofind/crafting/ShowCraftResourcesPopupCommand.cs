using Engine;
using KalnMeta;
using static KalnClient.ShowWhereToFindPopupCommand;

namespace KalnClient;

/// <summary>Crafts a resource from others. Missing ingredients can be searched for or crafted in turn, and the back button returns through all recipes that led there.</summary>
/// <param name="history">The recipes that led here, which outlive the command.</param>
public sealed class ShowCraftResourcesPopupCommand(MenuSystems menus, ShowCraftResourcesPopupCommand.CraftResourcesHistory history)
{
    /// <param name="Recipe">The resource to craft, with an amount of 1.</param>
    public sealed record CraftResourcesData(ResourceAmount Recipe, WhereToFindOrigin Origin);

    /// <summary>The recipes that the player has come through.</summary>
    public sealed class CraftResourcesHistory { public Stack<CraftResourcesData> Stack { get; } = new(); }

    private IResourceProgression Resources => menus.Player.resourceProgression;
    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    /// <param name="update">Whether the popup is open and only shows the recipe anew after crafting.</param>
    public void Execute(ResourceCategory resourceCategory, string resourceId, WhereToFindOrigin origin, bool update, bool animateShow)
    {
        ResourceAmount recipe = new(resourceCategory, resourceId, 1);
        if (Resources.CanCraft(recipe) is NoRecipeCraftResourceResult) return;
        if (!origin.FromResourceCrafting) history.Stack.Clear();
        CraftResourcesData craft = new(recipe, origin);
        var (owned, needed, cost) = (Resources.GetResourceAmount(resourceCategory, resourceId), GetNeededAmount(craft), Resources.GetCraftCost(recipe));
        var units = menus.Player.UnitProgression.GetUnitsWhichNeedResource(resourceCategory, resourceId, onlyIncludeIfAllOtherRequirementsAreMet: false);
        CraftResourcesPanel.CraftResourcesPanelData data = new(
            Resources.GetCraftResult(recipe), owned, needed, units.Count > 0 ? units : null, cost, Resources.GetCraftIngredients(recipe), ingredient => Seek(craft, ingredient),
            (times, source) => Craft(craft, times, source), GoToUnit, () => GoBack(craft), GetMostAtOnce(recipe, (needed ?? 0) - owned),
            menus.Settings.IsCheatModeEnabled() ? (ingredient, amount) => Add(craft, ingredient, amount) : null);
        if (update)
        {
            menus.craftResources.Get()!.UpdateUi(data, animateVfx: true);
            menus.upgradeAbility.Try(static popup => popup.Refresh());
        }
        else menus.craftResources.Get()!.Show(data, animateShow);
    }

    /// <summary>The amount that the hero's next step, the ability or the recipe above needs; null when it is unknown.</summary>
    private int? GetNeededAmount(CraftResourcesData craft)
    {
        if (craft.Origin.Unit is { } unit
            && (Find(unit.GetUnitProgressionChangeCosts()) ?? Find(unit.AbilityUpgradeCosts(craft.Origin.IsPrimaryAbility ?? true).Resources)) is { } amount) return amount;
        return history.Stack.TryPeek(out var before) ? Find(Resources.GetCraftIngredients(before.Recipe).ConvertAll(it => it.ResourceAmount)) : null;

        int? Find(List<ResourceAmount>? costs)
        {
            foreach (var cost in costs ?? [])
                if (cost.Category == craft.Recipe.Category && cost.Id == craft.Recipe.Id) return cost.Amount;
            return null;
        }
    }

    /// <returns>0 when the resource cannot be crafted even once.</returns>
    private int GetMostAtOnce(ResourceAmount recipe, int missing)
    {
        var times = 0;
        var each = Math.Max(1, Resources.GetCraftResult(recipe).Amount);
        while (times * each < missing && Resources.CanCraft(recipe with { Amount = times + 1 }) is SuccessCraftResourceResult) times++;
        return times;
    }

    private void Craft(CraftResourcesData craft, int times, SceneObject source)
    {
        switch (Resources.Craft(craft.Recipe with { Amount = times }, fromWhereToFind: true))
        {
            case MissingIngredientsCraftResourceResult: menus.FlyoutManager.ShowGenericMessage(KalnLocalization.ResourceCrafting.Flyout_MissingIngredients, source); break;
            case NotEnoughGoldCraftResourceResult when Resources.GetCraftCost(craft.Recipe).ResourceAmount.GetResourceType() is { } type:
                Commands.ShowNotEnoughResourcesPopup(type, Leave);
                break;
            case SuccessCraftResourceResult:
                SoundPlayer.Instance?.OnUpgradeApplied();
                Execute(craft.Recipe.Category, craft.Recipe.Id!, craft.Origin, update: true, animateShow: false);
                menus.Refresh();
                break;
        }
    }

    private void Add(CraftResourcesData craft, int ingredient, int amount)
    {
        var part = Resources.GetCraftIngredients(craft.Recipe)[ingredient].ResourceAmount;
        Commands.Cheat_AddResource(part.Category, part.Id!, amount);
        Execute(craft.Recipe.Category, craft.Recipe.Id!, craft.Origin, update: true, animateShow: false);
    }

    /// <summary>Opens the places that give an ingredient, or its recipe.</summary>
    private void Seek(CraftResourcesData craft, ResourceCost ingredient)
    {
        menus.craftResources.Get()!.ImmediatelyHide();
        menus.whereToFindResource.Try(popup => popup.ImmediatelyHide());
        history.Stack.Push(craft);
        Commands.ShowWhereToFindResourcePopup(
            WhereToFindOrigin.ForResourceCrafting(), ingredient.ResourceAmount.Category, ingredient.ResourceAmount.Id!, Leave, GoBackToCrafting, null, closeAllPopups: false, animateShow: true);
    }

    private void GoBackToCrafting()
    {
        menus.whereToFindResource.Get()!.AnimateHide();
        if (history.Stack.TryPop(out var before)) Execute(before.Recipe.Category, before.Recipe.Id!, before.Origin, update: false, animateShow: false);
    }

    /// <summary>Returns to the list of all places that give the resource.</summary>
    private void GoBack(CraftResourcesData craft)
    {
        menus.craftResources.Get()!.AnimateHide();
        menus.whereToFindResource.Try(popup => popup.ImmediatelyHide());
        Commands.ShowWhereToFindResourcePopup(
            craft.Origin, craft.Recipe.Category, craft.Recipe.Id!, Leave, history.Stack.Count > 0 ? GoBackToCrafting : null, null, closeAllPopups: false, animateShow: false);
    }

    private void GoToUnit(IUnitModel unit)
    {
        Leave();
        Commands.ToHeroCollectionTab(unit.Id);
    }

    /// <summary>Closes all popups before the player goes to another page, including the one that the search began in, such as that of an ability.</summary>
    private void Leave()
    {
        history.Stack.Clear();
        menus.craftResources.Get()!.AnimateHide();
        menus.whereToFindResource.Try(popup => popup.AnimateHide());
        menus.BackButtonManager?.TryToCloseAllPopupsByPressingBackButtonForAll();
    }
}

// Crafting
public sealed partial class ViewCommandExecutor
{
    private readonly ShowCraftResourcesPopupCommand.CraftResourcesHistory _craftHistory = new();

    public void ShowCraftResourcesPopup(ResourceCategory resourceCategory, string resourceId, WhereToFindOrigin origin) =>
        new ShowCraftResourcesPopupCommand(menus, _craftHistory).Execute(resourceCategory, resourceId, origin, update: false, animateShow: true);
}
