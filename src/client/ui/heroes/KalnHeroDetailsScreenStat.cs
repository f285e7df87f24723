using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A statistic of a hero with its icon and name. It lights up when it has grown, and can show what the next step adds.</summary>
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

    /// <param name="sign">The icon, for a statistic whose meaning differs between units.</param>
    public void Show(int value, Sprite? sign)
    {
        _sign.Sprite = sign;
        Show(value);
    }

    /// <summary>Shows what is added to the value; 0 hides it.</summary>
    /// <param name="ofStar">Whether the next star adds it. Upgrades show their additions in the same way.</param>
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
