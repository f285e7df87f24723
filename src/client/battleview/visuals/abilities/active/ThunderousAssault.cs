using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The target is pushed away, and the caster takes its place.</summary>
[Shows(ActiveAbilityType.ThunderousAssault)]
public sealed class ThunderousAssaultVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Toss();
    }
}
