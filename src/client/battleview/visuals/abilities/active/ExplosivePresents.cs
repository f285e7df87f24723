using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Thrown at whoever, or whatever, stands there, and all around feel it.</summary>
[Shows(ActiveAbilityType.ExplosivePresents)]
public sealed class ExplosivePresentsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Throw(GetInitialTarget());
        yield return Wave();
    }
}
