using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;

namespace KalnClient;

/// <summary>A hero that a campaign or event requires. It is dark and has a lock until the player has the hero.</summary>
public sealed class CampaignHeroUnlockWidget : PoolableWidget
{
    internal const float Size = 128;

    private Image _portrait = null!, _unlocked = null!, _required = null!;
    private Button _button = null!;
    private Action<string, bool>? _onTap;
    private string _unitId = "";
    private bool _isUnlocked;

    /// <param name="onTap">Called with the unit's id and whether the player has it. Null when the widget can't be tapped.</param>
    /// <param name="required">Whether there is no battle without this hero.</param>
    public void Show(string unitId, bool unlocked, Action<string, bool>? onTap, bool required = false)
    {
        (_unitId, _isUnlocked, _onTap) = (unitId, unlocked, onTap);
        _portrait.Sprite = UnitArt.Portrait(unitId, 256);
        _portrait.Color = unlocked ? Color.White : new(0.42f, 0.45f, 0.6f);
        _unlocked.SceneObject.SetActive(unlocked);
        _required.SceneObject.SetActive(required);
        _button.Interactable = onTap != null;
    }

    /// <summary>Opens the hero's page, or the places where the shards of a locked hero are found.</summary>
    internal static void LeadTo(string unitId, bool isUnlocked, IUnitProgression units, IViewCommandExecutor commands)
    {
        if (isUnlocked) commands.ToHeroCollectionTab(unitId);
        else commands.ShowWhereToFindResourcePopup(units.GetUnit(unitId), ResourceCategory.Shards, unitId);
    }

    protected override void Build()
    {
        _portrait = Shape.New<Image>("Portrait", "", this).Stretch();
        Shape.New<Image>("Frame", "frame", _portrait).Stretch(-4, -4, -4, -4).RaycastTarget = false;
        _unlocked = Tick(this, Align.LowerRight, 8, -8);
        _required = Pieces.Sign("crown", "gold", this, Align.UpperLeft, -8, 12, 48);
        _button = _portrait.Tap(() => _onTap?.Invoke(_unitId, _isUnlocked)).Get<Button>()!;
    }
}
