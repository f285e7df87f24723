namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Calculates angles in degrees.</summary>
    public sealed class SMath(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public float TransformAngleRepresentationFromSigned180ToUnsigned360(float angle) => angle >= 0 ? angle : angle + 360;

        /// <summary>The angle of a direction, with 0 ahead in the world and 90 on the right.</summary>
        public float GetUnsigned360Angle(Vector3 direction) => TransformAngleRepresentationFromSigned180ToUnsigned360(Vector3.UnitZ.AngleTo(direction));
    }
}
