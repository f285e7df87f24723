using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Points that wait until their page can be seen again.</summary>
/// <param name="From">Where on the screen they were shown.</param>
public readonly record struct XpRewardAnimationData(int Amount, Vector2 From, Action? OnFinished)
{
    public static XpRewardAnimationData Of(ManualResourceAnimationTrigger trigger, Vector3 from, Action? onFinished) =>
        new(trigger.Amount, new(from.X, from.Y), onFinished);
}

public static class FlyingPoints
{
    /// <summary>However many were won.</summary>
    public const int FewPoints = 10, ManyPoints = 35;

    /// <summary>Where something lies on the canvas that is shown there.</summary>
    public static Vector3 PlaceOf(this Component it, Vector2 screenPosition)
    {
        var canvas = it.GetInParents<Canvas>(inactive: true)!;
        return canvas.Transform.ToWorld(new((screenPosition - Display.Size / 2) / canvas.ScaleFactor, 0));
    }

    /// <summary>Points leave what they were earned with for the bar that counts them.</summary>
    /// <param name="sign">What they look like elsewhere.</param>
    public static void LetPointsFly(this PageScreen page, int amount, Transform from, Transform to, string sign = "star") => page.LetPointsFly(amount, from.Position, to, sign: sign);

    /// <inheritdoc cref="LetPointsFly(PageScreen, int, Transform, Transform, string)"/>
    /// <param name="onFirst">What counts them begins when the first ones arrive.</param>
    /// <param name="picture">In its own colours, in place of the sign.</param>
    /// <param name="hasSparks">Around each of them.</param>
    /// <param name="isHeard">For as long as they arrive. Bars that have begun before are heard themselves.</param>
    public static void LetPointsFly(this PageScreen page, int amount, Vector3 from, Transform to, Action? onFinished = null, int most = FewPoints, Action? onFirst = null, string sign = "star", bool isHeard = true, Sprite? picture = null,
        bool hasSparks = true)
    {
        SoundPlayer.Instance?.OnQuestXPCollect();
        // They fly on when the page is filled anew.
        var particles = page.WidgetPool.GetTrackedInstance(page.SceneObject, page.GuiId, page.WidgetPool.GetTemplate<AttractedParticles>(10, 10), to);
        // Lists that follow on the page would hide them.
        particles.Transform.SetParent(page.Transform, true);
        var color = picture == null ? Theme.Color("gold") : Color.White;
        particles.Particles.Color = (color, color);
        var isCounting = false;
        particles.Show(picture ?? Theme.Icon(sign), Math.Min(amount, most), from, _ =>
        {
            if (isCounting) return;
            isCounting = true;
            if (isHeard) SoundPlayer.Instance?.OnMeterFilling();
            onFirst?.Invoke();
        }, hasSparks ? Theme.Color("gold") : null, () =>
        {
            if (isCounting && isHeard)
            {
                SoundPlayer.Instance?.StopMeter();
                SoundPlayer.Instance?.OnMeterFinishedFilling();
            }
            onFinished?.Invoke();
        });
    }
}
