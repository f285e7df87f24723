/*
 * Lets a small falcon circle the unit's head while the effect is active. PutOn creates it and
 * registers it as a visual element of the unit, and TakeOff removes that entry under the same name
 * before the base class finishes the removal.
 */
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit's falcon watches over its neighbours.</summary>
[Shows(EffectType.HawkEye_ExtraRange)]
public sealed class HawkEyeVisuals : WearingEffectVisuals
{
    private const string YzmethVisualElementName = "Yzmeth";
    /// <summary>
    /// At 1.6 radians per second, a full circle takes about 3.9 seconds.
    /// </summary>
    private const float Size = 0.24f, Around = 1.1f, RadiansInSecond = 1.6f, Bobs = 0.12f;

    protected override bool IsWornWhileActive => true;

    protected override SceneObject PutOn(UnitView? unit)
    {
        var falcon = EngineObject.Clone(AbilityArt.Thing("falcon", Element, Gesture.Fly), unit!.ContainerTransform);
        (falcon.Name, falcon.Transform.LocalScale) = (YzmethVisualElementName, new(Size));
        falcon.SetActive(true);
        // The orbit follows the head's pivot point, so the falcon stays with the unit as it moves.
        var flight = falcon.Add<Orbit>();
        (flight.Origin, flight.Radius, flight.Speed, flight.Magnitude) = (unit.GetPivotPoint(UnitViewPivotPoint.Head), Around, -RadiansInSecond, Bobs);
        unit.AddVisualElement(YzmethVisualElementName, falcon);
        return falcon;
    }

    protected override void TakeOff()
    {
        if (TargetUnit is { IsDisposed: false } unit) unit.RemoveVisualElement(YzmethVisualElementName);
        base.TakeOff();
    }
}
