/*
 * Shows an upgrade through a nested RewardWidget and answers taps on it. Show puts the upgrade,
 * callback and options in fields, and the click handler that Build attaches reads them at tap
 * time. So a widget that is shown again reacts for the latest upgrade without a new handler.
 */
#nullable disable annotations
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>An upgrade and how many of it there are.</summary>
public sealed partial class UpgradeWidget : PoolableWidget
{
    [Flags]
    public enum Options { None = 0, HideAmount = 1, HideGreenDot = 2, AllowRedDot = 4, AmountBackground = 8, HideAmountIf1OrBelow = 16, ShowTooltipOnTap = 32 }

    private RewardWidget _picture;
    private Action<IUpgradeModel> _onTapped;
    private IUpgradeModel _upgrade;
    private Options _options;

    public void Show(IUpgradeModel upgrade, Action<IUpgradeModel> onTapped, Options options, int? overrideAmount = null)
    {
        (_upgrade, _onTapped, _options) = (upgrade, onTapped, options);
        var amount = overrideAmount ?? upgrade.GetAmount();
        // && binds before ||, so HideAmount hides even 5, while HideAmountIf1OrBelow hides 1 but
        // not 2.
        var hidesAmount = options.HasFlag(Options.HideAmount) || options.HasFlag(Options.HideAmountIf1OrBelow) && amount <= 1;
        // Made on the first Show, at the size this widget has then, and reused by later calls.
        _picture ??= WidgetPool.GetTrackedInstance(this, GuiId, CreateTemplate<RewardWidget>(this, RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y), Transform);
        _picture.Show(Reward.ForUpgrade(upgrade.Id, hidesAmount ? 1 : amount), default);
    }

    protected override void Build()
    {
        SceneObject.Add<HitArea>();
        SceneObject.Add<Button>().Clicked.Add(() =>
        {
            _onTapped?.Invoke(_upgrade);
            if (_options.HasFlag(Options.ShowTooltipOnTap)) TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, text) =>
            {
                title.Show($"Upgrades/{_upgrade.Id}_name");
                // Reads the model, so an overrideAmount given to Show does not appear here.
                text.Show("UI/Upgrade_Tooltip_Owned", ("AMOUNT", _upgrade.GetAmount()));
            });
        });
    }
}
