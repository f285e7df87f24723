using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Points that wait until their page is visible again.</summary>
/// <param name="From">Where the points were shown on the screen.</param>
public readonly record struct XpRewardAnimationData(int Amount, Vector2 From, Action? OnFinished)
{
    public static XpRewardAnimationData Of(ManualResourceAnimationTrigger trigger, Vector3 from, Action? onFinished) =>
        new(trigger.Amount, new(from.X, from.Y), onFinished);
}

public static class FlyingPoints
{
    /// <summary>The greatest number of flying pictures, for few and for many points.</summary>
    public const int FewPoints = 10, ManyPoints = 35;

    /// <summary>Converts a position on the screen to the canvas of a component.</summary>
    public static Vector3 PlaceOf(this Component it, Vector2 screenPosition)
    {
        var canvas = it.GetInParents<Canvas>(inactive: true)!;
        return canvas.Transform.ToWorld(new((screenPosition - Display.Size / 2) / canvas.ScaleFactor, 0));
    }

    /// <summary>Lets points fly from the place where they were earned to the bar that counts them.</summary>
    /// <param name="sign">The icon of the points.</param>
    public static void LetPointsFly(this PageScreen page, int amount, Transform from, Transform to, string sign = "star") => page.LetPointsFly(amount, from.Position, to, sign: sign);

    /// <inheritdoc cref="LetPointsFly(PageScreen, int, Transform, Transform, string)"/>
    /// <param name="onFirst">Called when the first points arrive and the bar can begin to count.</param>
    /// <param name="picture">A picture in its own colours, which replaces the icon.</param>
    /// <param name="hasSparks">Whether there are sparks around each picture.</param>
    /// <param name="isHeard">Whether the arriving points make a sound. Bars that count at the same time have their own.</param>
    public static void LetPointsFly(this PageScreen page, int amount, Vector3 from, Transform to, Action? onFinished = null, int most = FewPoints, Action? onFirst = null, string sign = "star", bool isHeard = true, Sprite? picture = null,
        bool hasSparks = true)
    {
        SoundPlayer.Instance?.OnQuestXPCollect();
        // The pictures belong to the page's object, so that they go on when the page is filled again.
        var particles = page.WidgetPool.GetTrackedInstance(page.SceneObject, page.GuiId, page.WidgetPool.GetTemplate<AttractedParticles>(10, 10), to);
        // The pictures are moved to the end of the page: otherwise lists that come later would cover them.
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
