using Engine;
using Engine.Views;
using KalnBattle;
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
    private const int Most = 6;
    private const float HeaderSize = 170;

    private WidgetList<ResourceWidget> _header = null!;
    private Localize _title = null!, _description = null!;
    private WhereToFindScreen _places = null!;
    private Action? _onBackButton, _onClose;

    public void Show(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, Action? onBackButton, Action? onClose, bool animateShow)
    {
        ReturnAllTrackedInstancesToPool();
        (_onBackButton, _onClose) = (onBackButton, onClose);
        _header.Add().Show(resourceCategory, resourceId, 1, new() { HideAmount = true });
        _title.Show("UI/ApplyUnitUpgradePopup_FindLocation_Title");
        ResourceType? type = resourceCategory == ResourceCategory.Global && Enum.TryParse(resourceId, out ResourceType global) ? global : null;
        KalnLocalization.Ui.HeroDetailsScreen_AscendPromoteDescription(_description, resourceCategory, type, origin.Unit?.IsMachineOfWar() == true);
        _places.Show(Menus, origin.Unit, resourceCategory, resourceId, Most, () =>
        {
            hideParent?.Invoke();
            // Whoever goes somewhere has no use for what lies behind.
            _onClose = null;
            ImmediatelyHide();
        });
        if (animateShow) AnimateShow();
        else ImmediatelyShow();
    }

    public override void HandleOnBackButtonPressed()
    {
        base.HandleOnBackButtonPressed();
        _onBackButton?.Invoke();
    }

    protected override void Build()
    {
        var head = Row(Body);
        head.ChildAlignment = Align.MiddleCenter;
        _header = new(this, head, HeaderSize, HeaderSize);
        _title = Text("", "title.center", Body).SceneObject.Add<Localize>();
        _description = Text("", "body.center", Body).SceneObject.Add<Localize>();
        _places = WhereToFindScreen.Create(this, Body);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        ReturnAllTrackedInstancesToPool();
        var onClose = _onClose;
        _onClose = null;
        onClose?.Invoke();
    }
}
