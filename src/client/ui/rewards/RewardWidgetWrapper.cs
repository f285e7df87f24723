/*
 * Fills one pooled tile with either a reward or a unit, under a name and with a tick for things
 * the player already has. Build divides the tile into name, slot and tick and stores the size of
 * the slot. Both Show overloads rely on that size: they empty the slot, put a pooled inner widget
 * into it, and set name, colour and tick anew, so nothing carries over from the previous content.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A reward with its name above it.</summary>
public sealed class RewardWidgetWrapper : PoolableWidget
{
    private const float NameHeight = 44;

    private RectTransform _place = null!;
    private Vector2 _size;
    private TextLabel _name = null!;
    private Image _unlocked = null!;

    /// <param name="showUnlocked">Whether the player already has the reward.</param>
    public void Show(PossibleReward possibleReward, bool showUnlocked = false, RewardWidget.Options options = default)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(_size.X, _size.Y), _place).Show(possibleReward, options);
        _name.Say(KalnLocalization.Ui.RewardTitle, possibleReward.Reward!, Player);
        _name.Color = Theme.Color(showUnlocked ? "muted" : "text");
        _unlocked.SceneObject.SetActive(showUnlocked);
    }

    /// <summary>Shows a unit in place of a reward.</summary>
    public void Show(IUnitModel unitModel, bool unlocked, Action<HeroWidget, IUnitModel>? onHeroTapped)
    {
        // Without this, the widget from an earlier call would stay in the slot beside the new
        // card.
        WidgetPool.ReturnAllTrackedInstances(this);
        KalnLocalization.Units.UnitShortName(_name.GetOrAddComponent<Localize>(), unitModel.Id);
        _name.Color = Theme.Color("text");
        _unlocked.SceneObject.SetActive(unlocked);
        var card = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), _place);
        card.Load(unitModel, onHeroTapped);
        if (onHeroTapped != null) card.TellAtRest();
        // The card has its own fixed size, so the smaller ratio makes it fit both ways without
        // distortion. In a slot of 186 by 196 that is the lesser of 186 / Width and 196 / Height.
        card.Transform.LocalScale = new(MathF.Min(_size.X / HeroWidgetView.Width, _size.Y / HeroWidgetView.Height));
    }

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _name = Text("", "caption.center", this, Align.UpperCenter, 0, 0, width, NameHeight, Align.MiddleCenter);
        // Long names become smaller.
        (_name.MinSize, _name.MaxSize) = (14, _name.FontSize);
        _place = Slot("Reward", this, Align.LowerCenter, 0, 0, width, height - NameHeight);
        _size = new(width, height - NameHeight);
        _unlocked = Parts.Tick(this, Align.LowerRight, 8, -8, 48);
    }
}
