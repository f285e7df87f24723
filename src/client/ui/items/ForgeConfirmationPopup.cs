/*
 * Puts one question at a time to the player: ShowForBurning lists what melting an item down
 * yields, ShowForAscension what an ascension costs. Both call Begin to reset the shared state,
 * then add the tiles, switch the fire on or off and open the popup last. An answer sets
 * _isAnswered, so that at most one of the caller's two actions runs per showing. The popup changes
 * no item itself but leaves that to the confirm action. ItemAscensionCosts picks the three costs
 * out of a list and explains them in tooltips.
 */
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ForgeConfirmationPopup> forgeConfirmation => field ??= Create<ForgeConfirmationPopup>();
}

/// <summary>Asks for confirmation before the forge changes an item, as that can't be undone.</summary>
public sealed class ForgeConfirmationPopup : PanelPopup
{
    private const float TimeToWaitBeforeClose = 0.5f, TileSize = 170;

    private TextLabel _question = null!, _description = null!;
    private WidgetList<ResourceWidget> _amounts = null!;
    private Button _confirm = null!;
    private Image _fire = null!;
    private Action? _onCancelAction, _onConfirmAction;
    /// <summary>
    /// Kept so that Begin can end a pause that is still running from an earlier showing.
    /// </summary>
    private Tween? _burning;
    private bool _isAnswered;

    /// <summary>The place of the fire on the screen, from which particles fly.</summary>
    public Vector2 ParticleEmitterPosition => _fire.RectTransform.OnScreen().Center;

    protected override float Width => 820;

    public void ShowForBurning(int dustAmount, int goldAmount, Action? onCancelAction, Action? onConfirmAction)
    {
        Begin("UI/Forge_Burn_Question", "UI/Forge_Burn_Description", TermOf(KalnLocalization.Ui.ItemEquipmentPopup_BurnPanel_Title), onCancelAction, onConfirmAction);
        foreach (var (type, amount, explain) in ((ResourceType, int, ShowTitleDescriptionCallback)[])[(ResourceType.dust, dustAmount, KalnLocalization.Tooltips.Dust), (ResourceType.gold, goldAmount, KalnLocalization.Tooltips.Gold)])
        {
            // An amount of 0 or less gets no tile: with 40 dust and 0 gold, only the dust is
            // listed.
            if (amount <= 0) continue;
            var tile = _amounts.Add();
            tile.Show(type, amount, new() { AmountText = KalnLocalization.Ui.ItemUpgradePopup_Burning_ResourceGain(amount) }, () => TooltipManager.ShowTitleDescription(tile.SceneObject, ArrowPosition.Up, explain));
        }
        // HandleOnConfirmPressed also reads this state to tell burning from ascending, so it must
        // be set on each showing.
        _fire.SceneObject.SetActive(true);
        AnimateShow();
    }

    public void ShowForAscension(ItemAscensionCosts costs, Action? onCancelAction, Action? onConfirmAction)
    {
        Begin("UI/Forge_Ascend_Question", "UI/Forge_Ascend_Description", "UI/Item_Ascend", onCancelAction, onConfirmAction);
        foreach (var cost in (ReadOnlySpan<ResourceAmount>)[costs.AscensionResourceCost, costs.DustResourceCost, costs.GoldCost])
        {
            // Leaves out costs that Of did not find, so that a tile and its tooltip exist only for
            // a real cost.
            if (cost.Amount <= 0) continue;
            var tile = _amounts.Add();
            tile.Show(cost, onClick: () => ItemAscensionCosts.Explain(cost, tile.SceneObject, Menus));
        }
        _fire.SceneObject.SetActive(false);
        AnimateShow();
    }

    public void HandleOnCancelPressed()
    {
        // Shares _isAnswered with the confirm button, so that a cancel during the burning pause is
        // ignored and can't contradict the confirmation.
        if (_isAnswered || HasJustOpened) return;
        _isAnswered = true;
        AnimateHide();
        _onCancelAction?.Invoke();
    }

    /// <summary>Confirms the change. Only the first tap counts, even while the fire is still burning.</summary>
    public void HandleOnConfirmPressed()
    {
        if (_isAnswered || HasJustOpened) return;
        _isAnswered = true;
        // Held in a local, as Begin overwrites the field: End then calls the action of the showing
        // that was answered.
        var onConfirm = _onConfirmAction;
        // Without the fire, as for an ascension, there is nothing to wait for and the action runs
        // at once.
        if (!_fire.SceneObject.ActiveSelf)
        {
            End();
            return;
        }
        SoundPlayer.Instance?.OnUnitItemDusting();
        _fire.Pop(0, 2.2f);
        _burning = Tween.Pause(TimeToWaitBeforeClose).OnDone(End);

        void End()
        {
            // Hides first, so that an action which opens this popup again is not followed by the
            // hiding.
            AnimateHide();
            onConfirm?.Invoke();
        }
    }

    /// <summary>
    /// Closing counts as a cancel, so that the caller's cancel action runs here too.
    /// </summary>
    public override void HandleOnCloseTapped() => HandleOnCancelPressed();

    protected override void Build()
    {
        _question = Text("", "title.center", Body);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _fire = Sign("fire", "gold", place, 120);
        _description = Text("", "body.center", Body);
        var amounts = Row(Body, 20);
        amounts.ChildAlignment = Align.MiddleCenter;
        _amounts = new(this, amounts, TileSize, TileSize);
        var buttons = Row(Body, 16);
        Act("UI/UI_Message_Popup_Button_Cancel", "button", buttons, HandleOnCancelPressed).Main();
        _confirm = Act("", "button.primary", buttons, HandleOnConfirmPressed).Main().Grow();
        _confirm.SceneObject.Name = "Confirm";
        _confirm.SceneObject.Add<Irrevocable>();
    }

    /// <summary>
    /// Has to run before tiles are added, as it returns those of the last showing to the pool.
    /// </summary>
    private void Begin(string question, string description, string confirm, Action? onCancelAction, Action? onConfirmAction)
    {
        ReturnAllTrackedInstancesToPool();
        _burning?.Destroy();
        (_burning, _isAnswered, _onCancelAction, _onConfirmAction) = (null, false, onCancelAction, onConfirmAction);
        _question.Say(question);
        _description.Say(description);
        // Begin runs before AnimateShow, so the label is also looked for among inactive objects.
        _confirm.GetInChildren<TextLabel>(inactive: true)[0].Say(confirm);
    }
}

/// <summary>The costs of an ascension.</summary>
public readonly record struct ItemAscensionCosts(ResourceAmount AscensionResourceCost, ResourceAmount DustResourceCost, ResourceAmount GoldCost)
{
    /// <summary>A cost that the configuration lacks is 0.</summary>
    public static ItemAscensionCosts Of(List<ResourceAmount> costs) => new(
        costs.Find(cost => cost.Category == ResourceCategory.ItemAscensionResource), costs.Find(cost => cost.GetResourceType() == ResourceType.dust),
        costs.Find(cost => cost.GetResourceType() == ResourceType.gold));

    /// <summary>Explains a cost and tells how much of it the player has.</summary>
    internal static void Explain(ResourceAmount cost, SceneObject anchor, MenuSystems menus)
    {
        // Read at the tap, so the tooltip tells the amount owned then and not the one at the
        // opening of the popup.
        var owned = menus.Player.resourceProgression.GetResourceAmount(cost.Category, cost.Id!);
        menus.TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Up, (title, description) =>
        {
            switch (cost.GetResourceType())
            {
                case ResourceType.gold: KalnLocalization.Tooltips.ResourceBar_Gold(title, description, owned); break;
                case ResourceType.dust: KalnLocalization.Tooltips.ResourceBar_Dust(title, description, owned); break;
                default: KalnLocalization.Tooltips.ResourceBar_ItemAscensionResource(title, description, cost.Id!, owned); break;
            }
        });
    }
}
