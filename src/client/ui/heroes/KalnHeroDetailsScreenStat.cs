using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A number of a hero with its sign and name. It lights up when it has just grown, and can tell what the next step adds.</summary>
public sealed class KalnHeroDetailsScreenStat : Behaviour
{
    private TextLabel _value = null!, _difference = null!;
    private Image _sign = null!, _star = null!;
    private Color _color;
    private Tween? _highlight;

    public static KalnHeroDetailsScreenStat Create(string sign, string color, string name, string description, EngineObject parent)
    {
        var row = Row(parent, 12);
        var it = row.SceneObject.Add<KalnHeroDetailsScreenStat>();
        row.SceneObject.Name = name;
        it._sign = Sign(sign, color, row, 58);
        var words = Stack(row, 0).Grow();
        var numbers = Row(words, 10);
        it._value = Text("", "title", numbers);
        var added = Row(numbers, 2);
        (it._star, it._difference) = (Sign("star", "green+15", added, 22), Text("", "number", added));
        it._star.SceneObject.SetActive(false);
        (it._color, it._difference.Color) = (it._value.Color, Theme.Color("green+15"));
        Text(name, "caption", words);
        return it.Explain(name, description);
    }

    public void Show(int value) => _value.Text = Numbers.Write(value);

    /// <param name="sign">For a number that is not of the same kind for everybody.</param>
    public void Show(int value, Sprite? sign)
    {
        _sign.Sprite = sign;
        Show(value);
    }

    /// <summary>Nothing for no difference.</summary>
    /// <param name="ofStar">Upgrades that can be put on promise the same kind of numbers.</param>
    public void ShowDifference(int difference, bool ofStar)
    {
        _difference.Text = difference == 0 ? "" : $"{difference:+#;-#}";
        _star.SceneObject.SetActive(ofStar && difference != 0);
    }

    public void Highlight()
    {
        ResetAnimations();
        _value.Color = Theme.Color("green+15");
        _highlight = Tween.To(_value, () => _value.Color, color => _value.Color = color, _color, 1.4f, Ease.CubicIn);
        _value.Pop(0, 1.35f);
    }

    public void ResetAnimations()
    {
        _highlight?.Destroy();
        _highlight = null;
        _value.Color = _color;
    }
}
