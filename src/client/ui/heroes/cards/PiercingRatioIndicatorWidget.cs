using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A bar for the share of the damage that ignores armour. The share that effects add has another colour.</summary>
public sealed class PiercingRatioIndicatorWidget : PoolableWidget
{
    internal Image? ProgressBar, ProgressBarBuff;

    /// <summary>Shows both shares, which are in percent.</summary>
    public void Show(int piercingRatio, int extraPiercing)
    {
        if (ProgressBar == null) Build();
        Fill(ProgressBar!, piercingRatio);
        Fill(ProgressBarBuff!, piercingRatio + extraPiercing);
        ProgressBarBuff!.SceneObject.SetActive(extraPiercing > 0);
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void Build()
    {
        Shape.New<Image>("Back", "bar", this).Stretch();
        ProgressBarBuff = Shape.New<Image>("Buff", "bar.fill.green", this).Stretch(2, 2, 2, 2);
        ProgressBar = Shape.New<Image>("Ratio", "bar.fill.pale", this).Stretch(2, 2, 2, 2);
    }

    private static void Fill(Image bar, int percent) => bar.RectTransform.AnchorMax = new(Math.Clamp(percent / 100f, 0, 1), 1);
}
