using Engine;

namespace KalnClient;

/// <summary>An effect that reacts when its unit is selected.</summary>
public interface IVisualsSelectUnitResponder
{
    void Highlight(AUnitView unitView);
    void UnhighlightUnit(AUnitView unitView);
}

/// <summary>Effects that belong to the whole board: shakes, blocked hits, and the highlight of the selected unit.</summary>
public class Effects(SceneObject? blockedAttackParticle, CameraTimelines cameraTimelines, SoundPlayer soundPlayer)
{
    private protected readonly SceneObject? _blockedAttackParticle = blockedAttackParticle;
    private protected readonly CameraTimelines _cameraTimelines = cameraTimelines;
    private protected readonly SoundPlayer _soundPlayer = soundPlayer;

    private readonly List<IVisualsSelectUnitResponder> _selectionResponders = [];
    private AUnitView? _highlightedUnit;

    /// <param name="overrideParticle">The effect that the unit uses instead of the usual one.</param>
    public void BlockedAttack(Vector3 worldPosition, SceneObject? overrideParticle = null)
    {
        if ((overrideParticle ?? _blockedAttackParticle) is { } template) EffectPool.Get(template, worldPosition);
        _soundPlayer.OnBlock();
    }

    public void CriticalAttack()
    {
        PlayCriticalAttackCameraShake();
        _soundPlayer.OnCrit();
    }

    public void Overkill() => PlayCriticalAttackCameraShake();
    public void PlayDefaultCameraShake(float multiplier = 1) => _cameraTimelines?.PlayDefaultCameraShake(multiplier);
    public void PlayCriticalAttackCameraShake(float multiplier = 1) => _cameraTimelines?.PlayCriticalAttackCameraShake(multiplier);
    public void PlayMinorCameraShake(float multiplier = 1) => _cameraTimelines?.PlayMinorCameraShake(multiplier);

    /// <summary>Moves the camera closer to a place, for the few moments that every player has to see.</summary>
    public void LeanTo(Vector3 place, float nearer = 0.1f, float seconds = 0.7f) => _cameraTimelines?.LeanTo(place, nearer, seconds);

    public void AddSelectionResponder(IVisualsSelectUnitResponder responder)
    {
        if (!_selectionResponders.Contains(responder)) _selectionResponders.Add(responder);
    }

    /// <summary>Highlights a unit. Only one unit is highlighted at a time.</summary>
    public void HighlightUnit(AUnitView? unitView)
    {
        if (unitView == null) return;
        UnhighlightUnit(_highlightedUnit);
        foreach (var responder in _selectionResponders) responder.Highlight(unitView);
        _highlightedUnit = unitView;
    }

    public void UnhighlightUnit(AUnitView? unitView)
    {
        if (unitView == null) return;
        foreach (var responder in _selectionResponders) responder.UnhighlightUnit(unitView);
        _highlightedUnit = null;
    }
}
