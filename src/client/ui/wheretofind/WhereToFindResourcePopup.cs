/*
 * Shows one resource the player is short of, with its title, description, use and owned amount,
 * above a scrolling list of places that give it. Show stores the callbacks, keeps its arguments in
 * the _show closure, fills the popup through it and then fits the list. Refresh runs the same
 * closure again, so the popup can be redrawn without its caller. Fill leaves the places to
 * WhereToFindScreen and gives it a callback that closes the parent and this popup.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<WhereToFindResourcePopup> whereToFindResource => field ??= Create<WhereToFindResourcePopup>();
}

/// <summary>Something is missing: what it is good for, and every place that gives it.</summary>
public sealed class WhereToFindResourcePopup : PanelPopup
{
    private const float HeaderSize = 170, ListHeight = 900, WideListHeight = 610;

    /// <summary>Names stand in the plural.</summary>
    private const int Many = 2;

    private WidgetList<ResourceWidget> _header = null!;
    private Localize _title = null!, _description = null!, _use = null!;
    private TextLabel _owned = null!;
    private WhereToFindScreen _places = null!;
    private Button _back = null!;
    /// <summary>
    /// _show repeats the last Fill with its arguments. It is null before the first Show and again
    /// once the popup has finished hiding.
    /// </summary>
    private Action? _onBackButton, _onClose, _show;

    /// <summary>
    /// WhereToFindScreen reads the same toggle when it clears its rows, so popup and rows are
    /// treated alike.
    /// </summary>
    protected override bool ForcesDestroyWidgetsInsteadOfPool => MemoryGameConfigToggles.disposeWhereToFindResources;

    public void Show(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, Action? onBackButton, Action? onClose, bool animateShow)
    {
        (_onBackButton, _onClose) = (onBackButton, onClose);
        // Without a way back the arrow is hidden. That is also so after Reopen, which passes null
        // for it.
        _back.SceneObject.SetActive(onBackButton != null);
        // What it was a part of is not there any more by then.
        Reopen = () => Show(origin, resourceCategory, resourceId, null, null, null, animateShow: true);
        _show = () => Fill(origin, resourceCategory, resourceId, hideParent);
        _show();
        if (animateShow) AnimateShow();
        else ImmediatelyShow();
        // Comes after the popup is shown, since the list can only be fitted once it is visible.
        Fit();
    }

    /// <summary>The player may have won some meanwhile.</summary>
    public void Refresh()
    {
        if (IsHidden()) return;
        // Filling puts the list back at the top, so the position is kept here and restored
        // afterwards.
        var scrolled = _places.Scrolled;
        _show?.Invoke();
        _places.Scrolled = scrolled;
    }

    public override void HandleOnBackButtonPressed()
    {
        // Back to what it is a part of, or out.
        var onBackButton = _onBackButton;
        // Cleared before the call, so a second press cannot go back twice, and a callback that
        // shows this popup again keeps the new action it sets.
        _onBackButton = null;
        if (onBackButton != null) onBackButton();
        else base.HandleOnBackButtonPressed();
    }

    protected override void Fit() => _places.Fit(PageLayout.IsWide ? WideListHeight : ListHeight);

    protected override void Build()
    {
        var head = Row(Body, 28);
        _header = new(this, Row(head), HeaderSize, HeaderSize);
        var words = Stack(head, 6).Grow();
        // Long names would run under the cross in the corner.
        Shape.New<RectTransform>("Room", "", head).Size(14, 0);
        _title = Text("", "title", words).SceneObject.Add<Localize>();
        _description = Wrapped(words);
        _use = Wrapped(words);
        _owned = Text("", "body", words).In("gold");
        Text(KalnLocalization.Ui.ApplyUnitUpgradePopup_FindLocation_Title, "heading", Body);
        // Without isScrolled the screen has no ScrollRect, and both Fit and Scrolled would do
        // nothing.
        _places = WhereToFindScreen.Create(this, Menus, Body, isScrolled: true);
        _back = At(Act("", "button.icon", Body, HandleOnBackButtonPressed, "left"), Align.UpperLeft, -14, 14, 88, 88);

        static Localize Wrapped(EngineObject parent)
        {
            var text = Text("", "caption", parent).In("muted+30");
            text.Wrap = true;
            return text.SceneObject.Add<Localize>();
        }
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        (var onClose, _onClose, _show) = (_onClose, null, null);
        // The fields are already empty here, so an onClose that shows this popup again does not
        // lose its new callbacks.
        onClose?.Invoke();
    }

    private void Fill(ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent)
    {
        // Fill also runs on Refresh; without this the header would gain another icon each time.
        ReturnAllTrackedInstancesToPool();
        var (isLegend, isHero) = (resourceId == nameof(ResourceType.legendaryEventShards), resourceCategory == ResourceCategory.Shards);
        _header.Add().Show(resourceCategory, resourceId, 1, new() { HideAmount = true }, isLegend ? () => { } : null);
        // Shards are named after a unit: the one in origin, or else resourceId taken as a unit id.
        // Other resources get a faction only for legendary event shards, or for hreShards in the
        // Global category.
        if (isHero) KalnLocalization.Resources.Shards(_title, origin.Unit?.Id ?? resourceId);
        else
            KalnLocalization.Resources.ResourceTitle(
                _title, resourceCategory, resourceId, Many, isLegend || resourceCategory == ResourceCategory.Global && resourceId == nameof(ResourceType.hreShards) ? origin.Unit?.GetProperties().FactionId : null);
        if (isHero) KalnLocalization.Resources.ShardsDescription(_description, origin.Unit?.Id ?? resourceId);
        else KalnLocalization.Resources.ResourceDescription(_description, resourceCategory, resourceId, origin.Unit);
        var units = Menus.Player.UnitProgression;
        KalnLocalization.Ui.HeroDetailsScreen_AscendPromoteDescription(
            _use, resourceCategory, NamingConventions_Resources.GetResourceType(resourceId), isHero ? units.IsMachineOfWar(resourceId) : origin.Unit?.IsMachineOfWar() == true);
        // The words are about heroes and machines, who have no use for energy and its like.
        var isForUnits = resourceCategory != ResourceCategory.Global
            || resourceId is nameof(ResourceType.gold) or nameof(ResourceType.hreShards) or nameof(ResourceType.legendaryEventShards) or nameof(ResourceType.machinesOfWarAmmo);
        // The text must be set before this line, because an empty one hides the label too.
        _use.SceneObject.SetActive(isForUnits && _use.Label.Text != "");
        _owned.Say(KalnLocalization.ResourceCrafting.Popup_AmountOwned, Menus.Player.resourceProgression.GetResourceAmount(resourceCategory, resourceId));
        // GoTo runs this just before it opens a page of its own. Battles and crafting return
        // earlier, so this popup stays open beneath them.
        _places.ShowForResource(origin, resourceCategory, resourceId, () =>
        {
            hideParent?.Invoke();
            ImmediatelyHide();
        });
    }
}
