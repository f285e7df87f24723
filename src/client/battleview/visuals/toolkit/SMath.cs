#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Angles in degrees.</summary>
    public sealed class SMath(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public float TransformAngleRepresentationFromSigned180ToUnsigned360(float angle) => default;
        public float GetUnsigned360Angle(Vector3 direction) => default;
    }
}
