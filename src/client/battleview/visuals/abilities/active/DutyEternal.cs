using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The old machine disappears, and a new one falls from the sky.</summary>
[Shows(ActiveAbilityType.DutyEternal)]
public sealed class DutyEternalVisuals : StyledAbilityVisuals
{
    private const float UntilOverhead = 0.6f;
    public float FadeOut = 0.2f;
    protected override float SizeInSky => 3;

    protected override IEnumerator Show()
    {
        Caster.HideHealthAndArmorBar(1);
        Utils.Effects.Fade.FadeOut(Caster, FadeOut);
        if (GetInitialTarget() is { } place)
        {
            ShowSign("eternal", place);
            // The craft that brings the machine has to arrive first.
            Utils.Flow.Wait.StartManagedCoroutine(PassOver(place.Position, Thing));
            yield return Utils.Flow.Wait.WaitForSeconds(UntilOverhead);
        }
        yield return Summon(Arrival.FromSky);
    }
}
