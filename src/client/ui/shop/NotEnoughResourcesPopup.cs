/*
 * Tells the player which resource is missing and offers one button that leads to more of it. Show
 * finds the resource in a static table, narrows the action by what the caller allows and by
 * whether a place is known, and stores the result in fields. The tap handler acts only on those
 * fields, so a tap has a meaning only after Show. It ends in the shop, in the caller's own action,
 * in the list of places, or in simply closing the popup.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<NotEnoughResourcesPopup> notEnoughResourcesPopup => field ??= Create<NotEnoughResourcesPopup>();
}

public enum NotEnoughResourcesAction { Ok = 0, ToShopIfAllowed = 1, ToDusting = 2, FindMore = 3 }

/// <summary>What the popup offers when a resource is missing. For resources without an entry it shows where they are found.</summary>
/// <param name="ComingSoon">Whether the resource can't be found anywhere yet.</param>
public readonly record struct NotEnoughResourcesVisualState(ResourceType ResourceType, NotEnoughResourcesAction Action, bool ComingSoon = false);

/// <summary>Tells which resource is missing, and leads to places with more of it.</summary>
public sealed class NotEnoughResourcesPopup : PanelPopup
{
    private const string SeasonalCurrency = "seasonalEventCurrency";

    /// <summary>
    /// Each resource occurs once, so the order of the entries doesn't matter. An entry with
    /// ComingSoon keeps FindMore without any search for places.
    /// </summary>
    private static readonly NotEnoughResourcesVisualState[] _states =
    [
        new(ResourceType.gold, NotEnoughResourcesAction.ToShopIfAllowed), new(ResourceType.gems, NotEnoughResourcesAction.ToShopIfAllowed),
        new(ResourceType.elderShopCurrency, NotEnoughResourcesAction.ToShopIfAllowed), new(ResourceType.dust, NotEnoughResourcesAction.ToDusting),
        new(ResourceType.loyaltyCurrency, NotEnoughResourcesAction.FindMore, ComingSoon: true),
    ];

    private TextLabel _description = null!;
    private Image _picture = null!;
    private Button _button = null!;
    private ResourceType _resourceType;
    private NotEnoughResourcesAction _action;
    private bool _comingSoon;
    private Action? _onGetResourceAction;

    protected override string Title => "UI/NotEnoughResources_Title";
    protected override float Width => 820;
    protected override int Order => 895;

    /// <param name="allowGetResourceButton">Whether there is a button to get more. False in battles, which can't be left for that.</param>
    /// <param name="onGetResourceAction">Closes the popup that has asked for the resource, before the player goes to another page.</param>
    public void Show(ResourceType resourceType, bool allowGetResourceButton, Action? onGetResourceAction)
    {
        (_resourceType, _onGetResourceAction) = (resourceType, onGetResourceAction);
        // The explicit fallback is needed because the zero value of this struct has the action Ok,
        // and then a resource without an entry would never get to the search for places.
        var state = _states.FirstOrDefault(it => it.ResourceType == resourceType, new(resourceType, NotEnoughResourcesAction.FindMore));
        // Only callers with an action of their own can open the melting pot.
        var action = state.Action == NotEnoughResourcesAction.ToDusting && onGetResourceAction == null ? NotEnoughResourcesAction.FindMore : state.Action;
        // If no place is known, only the text is shown.
        if (action == NotEnoughResourcesAction.FindMore && !state.ComingSoon && !IsAnywhere(resourceType)) action = NotEnoughResourcesAction.Ok;
        (_action, _comingSoon) = (allowGetResourceButton ? action : NotEnoughResourcesAction.Ok, state.ComingSoon);
        var name = resourceType.ToConfigString();
        // Names that begin with the seasonal prefix share one text, whatever follows the prefix.
        // Other resources use their full configuration name.
        _description.Say(KalnLocalization.Ui.NotEnoughResources_Description, name.StartsWith(SeasonalCurrency, StringComparison.Ordinal) ? SeasonalCurrency : name);
        // The reward is built only to get a picture from its kind. The 1000 isn't written into a
        // text here.
        var reward = Reward.ForResource(resourceType, 1000);
        _picture.Sprite = RewardKinds.Of(reward).Look(reward, Menus.Player).Picture;
        // The label follows the narrowed action. For gems the table says ToShopIfAllowed, but
        // without allowGetResourceButton the action is Ok, the label is OK, and a tap only closes
        // the popup.
        _button.GetInChildren<TextLabel>(inactive: true)[0].In(_comingSoon ? "muted" : "goldText").Say(_action switch
        {
            NotEnoughResourcesAction.ToShopIfAllowed => TermOf(KalnLocalization.Ui.NotEnoughResources_Button_GoToShop), NotEnoughResourcesAction.ToDusting => TermOf(KalnLocalization.Ui.NotEnoughResources_Button_Burn),
            NotEnoughResourcesAction.FindMore => TermOf(KalnLocalization.Ui.Button_FindMore), _ => TermOf(KalnLocalization.Ui.Button_OK),
        });
        _button.Style(_comingSoon ? "button.off" : "button.primary").Main();
        AnimateShow();
    }

    public void HandleOnOkTapped()
    {
        // A tap here leaves the popup open and keeps the caller's action.
        if (_comingSoon)
        {
            FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, _button.SceneObject);
            return;
        }
        // The action is taken out of the field before it can run, so a second tap would find null
        // and couldn't run it twice.
        var onGetResource = _onGetResourceAction;
        _onGetResourceAction = null;
        AnimateHide();
        // Ok has no case, as hiding the popup is all it needs.
        switch (_action)
        {
            case NotEnoughResourcesAction.ToShopIfAllowed:
                onGetResource?.Invoke();
                // Gold and gems have a tab of their own. The plain store call is the fallback for
                // a table entry that GetDisplayLocationForResourceType doesn't know.
                if (_resourceType == ResourceType.elderShopCurrency) ViewCommandExecutor.GoToElderShop(true, ElderShopScreen.SELL_TAB_INDEX);
                else if (GetDisplayLocationForResourceType() is { } place) ViewCommandExecutor.ToStoreTab(place);
                else ViewCommandExecutor.ToStoreTab(true);
                break;
            // Show keeps ToDusting only if the caller gave an action, and that action does all the
            // work here.
            case NotEnoughResourcesAction.ToDusting: onGetResource?.Invoke(); break;
            case NotEnoughResourcesAction.FindMore: ViewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, _resourceType.ToConfigString()); break;
        }
    }

    /// <returns>Null for a resource without a place in the shop.</returns>
    public string? GetDisplayLocationForResourceType() => _resourceType switch { ResourceType.gems => "gems", ResourceType.gold => "gold", _ => null };

    /// <summary>
    /// Asks with the same name and category that the FindMore tap passes on, so the check and the
    /// list it leads to are about the same thing.
    /// </summary>
    private bool IsAnywhere(ResourceType resourceType)
    {
        List<WhereToFindData> places = [];
        Menus.Player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, resourceType.ToConfigString(), ResourceCategory.Global, null);
        return places.Count > 0;
    }

    protected override void Build()
    {
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        Light("gold/35", place, Align.MiddleCenter, 0, 0, 640, 380);
        _picture = Thing("coins.3", "legendary", place, Align.MiddleCenter, 0, 0, 220).Flow();
        _description = Text("", "body.center", Body);
        // The reason is given as a function because _comingSoon changes with each Show, while the
        // button is built before.
        _button = Act(KalnLocalization.Ui.Button_OK, "button.primary", Body, HandleOnOkTapped).Main().Breathe().TellWhyNot(() => _comingSoon ? TermOf(KalnLocalization.Flyouts.ComingSoon) : null);
    }
}
