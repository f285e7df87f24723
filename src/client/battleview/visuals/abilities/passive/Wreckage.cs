/*
 * Shows a crash on the caster and then scatters it, with "explosion" as the sound.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.Wreckage)]
public sealed class WreckageVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "crash", 0.8f);
        yield return Scatter(Caster);
    }
}
