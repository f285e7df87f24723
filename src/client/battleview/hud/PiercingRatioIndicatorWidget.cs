using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>How much of a hit goes through armour, as a bar; what effects add stands behind it in another colour.</summary>
public sealed class PiercingRatioIndicatorWidget : PoolableWidget
{
    internal Image? ProgressBar, ProgressBarBuff;

    /// <summary>Both in percent.</summary>
    public void Show(int piercingRatio, int extraPiercing)
    {
        if (ProgressBar == null) Build();
        ProgressBar!.FillAmount = piercingRatio / 100f;
        ProgressBarBuff!.FillAmount = (piercingRatio + extraPiercing) / 100f;
        ProgressBarBuff.SceneObject.SetActive(extraPiercing > 0);
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void Build()
    {
        Shape.New<Image>("Back", "bar", this).Stretch();
        ProgressBarBuff = Bar("Buff", "green");
        ProgressBar = Bar("Ratio", "text");

        Image Bar(string name, string color)
        {
            var bar = Shape.New<Image>(name, "", this).Stretch(3, 3, 3, 3);
            (bar.Kind, bar.Color) = (ImageKind.Filled, Theme.Color(color));
            return bar;
        }
    }
}
