namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Angles in degrees.</summary>
    public sealed class SMath(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public float TransformAngleRepresentationFromSigned180ToUnsigned360(float angle) => angle >= 0 ? angle : angle + 360;

        /// <summary>0 ahead in the world, 90 to its right.</summary>
        public float GetUnsigned360Angle(Vector3 direction) => TransformAngleRepresentationFromSigned180ToUnsigned360(Vector3.UnitZ.AngleTo(direction));
    }
}
