using System.Collections;

namespace KalnClient;

/// <summary>What lies on the board belongs to whoever steps on it.</summary>
public abstract class APowerUpVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
    protected virtual IEnumerator ExecutePowerUpSpecificVisuals() { yield break; }

    protected override IEnumerator Show()
    {
        yield return ExecutePowerUpSpecificVisuals();
        AddShield();
        yield return Bless();
    }
}
