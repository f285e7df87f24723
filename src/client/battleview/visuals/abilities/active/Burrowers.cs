/*
 * Hides the caster in a cloud of dust: its bars go first, then it fades, and its place is hidden
 * last.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit goes underground and is invisible until it comes up.</summary>
[Shows(ActiveAbilityType.TunnelingHorror, ActiveAbilityType.Burrowers)]
public sealed class BurrowersVisuals : StyledAbilityVisuals
{
    private const float Time = 0.4f;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "dust", 1.6f);
        Caster.HideHealthAndArmorBar(1);
        Utils.Effects.Fade.FadeOut(Caster, Time);
        yield return Utils.Flow.Wait.WaitForSeconds(Time);
        // The caster may have been disposed of during the wait.
        if (!Caster.IsNullOrDisposed()) Caster.PooledView.ShowPlace(false);
    }
}
