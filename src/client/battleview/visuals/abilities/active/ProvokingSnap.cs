/*
 * Plays a close blow to its end, and only then the curse that follows.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.ProvokingSnap)]
public sealed class ProvokingSnapVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Curse();
    }
}
