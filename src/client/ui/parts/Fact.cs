using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A short fact with an icon, as wide as its text. A tap explains it, and a tick marks something achieved.</summary>
public sealed class Fact : Behaviour
{
    private TextLabel _text = null!;
    private Image _sign = null!, _tick = null!;

    public Sprite Sign { set => _sign.Sprite = value; }

    /// <param name="onTap">Called with the tapped object to explain the fact.</param>
    public static Fact Create(string sign, string color, EngineObject parent, Action<SceneObject>? onTap = null) => Create((Theme.Icon(sign)!, Theme.Color(color)), parent, onTap);

    /// <inheritdoc cref="Create(string, string, EngineObject, Action{SceneObject})"/>
    public static Fact Create((Sprite Sprite, Color Color) sign, EngineObject parent, Action<SceneObject>? onTap = null)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 18, 6, 6);
        var it = row.SceneObject.Add<Fact>();
        it._sign = Pieces.Sign(sign, row, 34);
        it._text = Text("", "body", row);
        it._tick = Pieces.Sign("check", "green+20", row, 34);
        if (onTap != null) row.Tell(() => onTap(row.SceneObject));
        return it;
    }

    /// <summary>Whether the fact is highlighted, while its explanation is open.</summary>
    public bool IsLit { set => Get<Image>()!.Style(value ? "pill.condition" : "pill"); }

    public void Say(bool isAchieved, string term, params ReadOnlySpan<(string Name, object? Value)> parameters)
    {
        _text.Say(term, parameters);
        _tick.SceneObject.SetActive(isAchieved);
    }

    /// <param name="text">A method of <see cref="KalnLocalization"/> that writes the text.</param>
    public void Say(bool isAchieved, Action<Localize> text)
    {
        _text.Say(text);
        _tick.SceneObject.SetActive(isAchieved);
    }

    /// <param name="compose">Composes the text, again after each change of the language.</param>
    public void Say(bool isAchieved, Func<string> compose)
    {
        _text.Say(compose);
        _tick.SceneObject.SetActive(isAchieved);
    }

    /// <summary>Shows how many heroes can be chosen, or how many are missing.</summary>
    public void SayHeroes(int amount, int needed) => Say(false, amount < needed ? "UI/Tracks_HeroesMissing" : "UI/Tracks_HeroesAllowed", ("AMOUNT", amount), ("NEEDED", needed));
}
