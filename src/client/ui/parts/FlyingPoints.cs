using Engine;
using Engine.Views;

namespace KalnClient;

public static class FlyingPoints
{
    private const int MostPoints = 12;

    /// <summary>Points leave what they were earned with for the bar that counts them.</summary>
    public static void LetPointsFly(this PageScreen page, int amount, Transform from, Transform to)
    {
        SoundPlayer.Instance?.OnQuestXPCollect();
        var particles = page.WidgetPool.GetTrackedInstance(page, page.GuiId, page.WidgetPool.GetTemplate<AttractedParticles>(10, 10), to);
        particles.Particles.Color = (Theme.Color("gold"), Theme.Color("gold"));
        // They are heard for as long as they arrive.
        var isCounting = false;
        particles.Show(Theme.Icon("star"), Math.Min(amount, MostPoints), from.Position, _ =>
        {
            if (!isCounting) SoundPlayer.Instance?.OnMeterFilling();
            isCounting = true;
        }, Theme.Color("gold"), () => SoundPlayer.Instance?.OnMeterFinishedFilling());
    }
}
