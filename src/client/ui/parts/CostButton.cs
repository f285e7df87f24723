using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The price of an action.</summary>
/// <param name="Name">The name of the resource, for the tooltip.</param>
/// <param name="CanPay">Tells whether the player can pay; the price is red otherwise. It is asked repeatedly, as tokens and energy grow back while the button is visible. Null when the price can always be paid.</param>
public readonly record struct Cost((Sprite Sprite, Color Color) Sign, Action<Localize> Name, int Amount, Func<bool>? CanPay = null)
{
    public bool IsThere => CanPay?.Invoke() != false;

    /// <summary>Whether the price is paid in something that comes back with time and pays for nothing but battles, such as energy.</summary>
    public bool IsForBattles { get; private init; }

    public bool IsInGems { get; private init; }

    /// <summary>A token of the mode, with the sign of the strip that counts them.</summary>
    public static Cost BattleToken(ATokenWidgetVisuals mode, Func<bool>? canPay = null) => new(mode.Sign, label => label.Show(mode.NameTerm), 1, canPay) { IsForBattles = true };

    public static Cost Energy(int amount, Func<bool>? canPay = null) => Of(Reward.ForStamina("stamina", amount), canPay);
    public static Cost Of(ResourceType type, int amount, Func<bool>? canPay = null) => Of(Reward.ForResource(type, amount), canPay);

    public static Cost Of(ResourceAmount cost, IResourceProgression resources) =>
        Of(Reward.ForResource(cost.Category, cost.Id!, cost.Amount), () => resources.HasResourceAmount(cost.Category, cost.Id!, cost.Amount));

    private static Cost Of(Reward what, Func<bool>? canPay) => new(RewardWidget.PictureOf(what.WithAmount(1)), RewardKinds.Of(what).Title(what, null).On, what.Amount, canPay)
        { IsForBattles = what.Type == RewardType.Stamina || what.IsResourceReward(ResourceType.guildWarToken), IsInGems = what.IsResourceReward(ResourceType.gems) };
}

/// <summary>A button with a price, which can change.</summary>
public sealed class CostButton : Behaviour
{
    /// <summary>The style of a button that only tells what is missing.</summary>
    internal const string Grey = "button.off";

    private const int MaxCosts = 2;
    private readonly List<(SceneObject Place, Image Sign, TextLabel Amount)> _costs = [];
    private readonly IntervalScheduler _everySecond = new(1);
    private Cost[] _shown = [];

    /// <summary>The condition to check regularly; null when the button only changes with the page.</summary>
    private (Func<bool> IsReady, Action<bool> Show)? _followed;
    private bool _wasReady;
    private SceneObject _row = null!;
    private float _width, _height;

    public TextLabel Words { get; private set; } = null!;

    /// <summary>Whether the price is written in full, as in the shop and before a purchase is confirmed. Otherwise it is shortened.</summary>
    public bool IsExact { get; set; }

    /// <summary>Whether the button costs more than what battles cost, see <see cref="Irrevocable"/>. It is decided anew for each price.</summary>
    public bool NeedsTap { get; set; }

    /// <summary>Whether enter only selects the button at first, see <see cref="ChosenFirst"/>.</summary>
    public bool NeedsChoice { get; private set; }

    /// <summary>Whether the price is paid in gems, which hardly come back. Enter never selects such a button by itself.</summary>
    public bool CostsGems => Array.Exists(_shown, static it => it is { Amount: > 0, IsInGems: true });

    public static CostButton Create(Action<Localize> text, string style, EngineObject parent, Action onTap, float width = 0, float height = 140) =>
        Create(TermOf(text), style, parent, onTap, width, height);

    public static CostButton Create(string text, string style, EngineObject parent, Action onTap, float width = 0, float height = 140)
    {
        var button = Shape.New<Button>(text, style, parent);
        var it = button.SceneObject.Add<CostButton>();
        (it._width, it._height) = (width, height);
        var stack = Stack(button, 6).Grow();
        stack.ChildAlignment = Align.MiddleCenter;
        it.Words = Text(text, "title.center", stack);
        it.Look(style);
        var row = Row(stack, 16);
        (row.ChildAlignment, it._row) = (Align.MiddleCenter, row.SceneObject);
        for (var i = 0; i < MaxCosts; i++)
        {
            // The price has a plate of its own, so that the currency keeps its colours.
            var place = Row(row, 8, "pill.low");
            place.Padding = new(10, 16, 0, 0);
            it._costs.Add((place.SceneObject, Sign(RewardWidget.EnergySign, place, 40), Text("", "number", place)));
        }
        button.Clicked.Add(onTap);
        button.Feel();
        return it;
    }

    /// <summary>Adds a short text beside the price.</summary>
    public TextLabel AddNote() => Text("", "caption", _row.Transform).In("text");

    /// <summary>Shows whether the action is possible, by a condition that may change while the button is visible.</summary>
    /// <inheritdoc cref="ShowReady(bool)"/>
    public void ShowReady(Func<bool> isReady) => Follow(isReady, ShowReady);

    /// <summary>Shows whether the action is possible. Otherwise the button is grey, and a tap tells what is missing. Only the colours change: the theme's style would also change the size.</summary>
    public void ShowReady(bool isReady)
    {
        _followed = null;
        var size = Get<LayoutElement>()!;
        var (width, height, grows) = (size.PreferredWidth, size.PreferredHeight, size.FlexibleWidth);
        Dress(isReady ? "button.primary" : Grey);
        (size.PreferredWidth, size.PreferredHeight, size.FlexibleWidth) = (width, height, grows);
        Words.Style("title.center").Color = Theme.Color(isReady ? "goldText" : "muted");
    }

    /// <inheritdoc cref="ShowReady(Func{bool})"/>
    /// <param name="style">The style while the action is possible.</param>
    public void Look(string style, Func<bool> isReady) => Follow(isReady, it => Look(it ? style : Grey));

    /// <summary>Changes the button's style, but not its size.</summary>
    public void Look(string style)
    {
        _followed = null;
        var flexible = Get<LayoutElement>()?.FlexibleWidth;
        Dress(style);
        var size = GetOrAddComponent<LayoutElement>();
        (size.PreferredHeight, size.FlexibleWidth) = (_height, flexible);
        if (_width > 0) size.MinWidth = size.PreferredWidth = _width;
        Words.Color = Theme.Color(style switch { "button.primary" => "goldText", Grey => "muted", _ => "text" });
    }

    public void Show(params ReadOnlySpan<Cost> costs)
    {
        _row.SetActive(costs.Length > 0);
        (NeedsTap, NeedsChoice, _shown) = (false, false, costs.ToArray());
        for (var i = 0; i < MaxCosts; i++)
        {
            var (place, sign, amount) = _costs[i];
            place.SetActive(i < costs.Length);
            if (i >= costs.Length) continue;
            NeedsTap |= costs[i] is { Amount: > 0, IsForBattles: false };
            NeedsChoice |= costs[i] is { Amount: > 0, IsForBattles: true };
            (sign.Sprite, sign.Color) = costs[i].Sign;
            var exact = Numbers.Write(costs[i].Amount);
            amount.Text = IsExact ? exact : KalnLocalization.Resources.FormatAmount(costs[i].Amount);
            // A shortened price is shown in full by the tooltip.
            place.Get<Image>()!.NameAtRest(costs[i].Name, amount.Text == exact ? null : label => label.SetRawText(exact));
        }
        ShowWhetherThere();
    }

    protected override void OnFrame()
    {
        if (!_everySecond.IsScheduled()) return;
        ShowWhetherThere();
        if (_followed is var (isReady, show) && isReady() != _wasReady) Follow(isReady, show);
    }

    private void Follow(Func<bool> isReady, Action<bool> show)
    {
        show(_wasReady = isReady());
        _followed = (isReady, show);
    }

    private void ShowWhetherThere()
    {
        for (var i = 0; i < _shown.Length; i++) _costs[i].Amount.Color = Theme.Color(_shown[i].IsThere ? "white" : "enemy+35");
    }

    /// <summary>Sets a style. The text keeps the size that it has on main buttons.</summary>
    private void Dress(string style)
    {
        this.Style(style);
        if (Get<HorizontalLayout>() is { } inside) inside.Padding = new(16, 16, 8, 14);
    }
}
