/*
 * Shows the preparation with a camera shake, and the later attack as two opposite swings that
 * share the remaining hits.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Swings the weapon there and back, and hits half of the targets each time.</summary>
[Shows(TriggeredAbilityType.OverwhelmingWrath_Attack)]
public sealed class OverwhelmingWrath_AttackVisuals : DelayedAbilityVisuals
{
    private const float Time = 0.3f, Pause = 0.1f;
    protected override string Pose => "AbilityIdle";

    protected override IEnumerator Show()
    {
        // The hits are split before the first swing, so both swings use lists fixed at this
        // moment.
        var (there, back) = Utils.Stream.Messages.GetRandomMessages(0.5f, [.. HitTargets.Where(IsLeft)]);
        yield return Swing(there, Time);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        yield return Swing(back, Time, leftToRight: false);
    }
}

[Shows(ActiveAbilityType.OverwhelmingWrath)]
public sealed class OverwhelmingWrathVisuals() : AddressingVisuals(Move.Curse)
{
    protected override IEnumerator Show()
    {
        // The shake begins when Show is called, before the first step of the base sequence runs.
        Utils.Effects.Camera.PlayDefaultCameraShake();
        return base.Show();
    }
}
