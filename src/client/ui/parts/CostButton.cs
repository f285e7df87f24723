using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What a tap takes from the player.</summary>
/// <param name="IsThere">Otherwise it is red.</param>
public readonly record struct Cost(string Sign, string Color, int Amount, bool IsThere = true)
{
    /// <summary>A token of the mode, with the sign of the strip that counts them.</summary>
    public static Cost BattleToken(bool isThere = true) => new("ticket", "gold", 1, isThere);

    public static Cost Of(ResourceAmount cost, IResourceProgression resources)
    {
        var (sign, color) = cost.GetResourceType() is { } type ? RewardWidget.NamesOf(type) : ("help", "muted+20");
        return new(sign, color, cost.Amount, resources.HasResourceAmount(cost.Category, cost.Id!, cost.Amount));
    }
}

/// <summary>A button with its price, which can change.</summary>
public sealed class CostButton : Behaviour
{
    private const int MaxCosts = 2;
    private readonly List<(SceneObject Place, Image Sign, TextLabel Amount)> _costs = [];
    private SceneObject _row = null!;
    private float _width, _height;

    public TextLabel Words { get; private set; } = null!;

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
            // A field of its own, so that colours stay those of the currency.
            var place = Row(row, 8, "pill.low");
            place.Padding = new(12, 16, 3, 3);
            it._costs.Add((place.SceneObject, Sign("energy", "green", place, 34), Text("", "number", place)));
        }
        button.Clicked.Add(onTap);
        button.Feel();
        return it;
    }

    /// <summary>Grey where a tap only tells what is missing. The theme would change the size as well.</summary>
    public void ShowReady(bool isReady)
    {
        var size = Get<LayoutElement>()!;
        var (width, height, grows) = (size.PreferredWidth, size.PreferredHeight, size.FlexibleWidth);
        Dress(isReady ? "button.primary" : "button.off");
        (size.PreferredWidth, size.PreferredHeight, size.FlexibleWidth) = (width, height, grows);
        Words.Style("title.center").Color = Theme.Color(isReady ? "goldText" : "muted");
    }

    /// <summary>Another kind of button, of the same size.</summary>
    public void Look(string style)
    {
        var flexible = Get<LayoutElement>()?.FlexibleWidth;
        Dress(style);
        var size = Get<LayoutElement>() ?? SceneObject.Add<LayoutElement>();
        (size.PreferredHeight, size.FlexibleWidth) = (_height, flexible);
        if (_width > 0) size.MinWidth = size.PreferredWidth = _width;
        Words.Color = Theme.Color(style == "button.primary" ? "goldText" : "text");
    }

    public void Show(params ReadOnlySpan<Cost> costs)
    {
        _row.SetActive(costs.Length > 0);
        for (var i = 0; i < MaxCosts; i++)
        {
            var (place, sign, amount) = _costs[i];
            place.SetActive(i < costs.Length);
            if (i >= costs.Length) continue;
            (sign.Sprite, sign.Color) = (Theme.Icon(costs[i].Sign), Theme.Color(costs[i].Color));
            (amount.Text, amount.Color) = (Numbers.Write(costs[i].Amount), Theme.Color(costs[i].IsThere ? "white" : "enemy+35"));
        }
    }

    /// <summary>The words are as large as on any main button, whatever the theme would leave them.</summary>
    private void Dress(string style)
    {
        this.Style(style);
        if (Get<HorizontalLayout>() is { } inside) inside.Padding = new(16, 16, 8, 14);
    }
}
