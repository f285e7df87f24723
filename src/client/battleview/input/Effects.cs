using Engine;

namespace KalnClient;

/// <summary>An effect's visuals that react to the selected unit.</summary>
public interface IVisualsSelectUnitResponder
{
    void Highlight(AUnitView unitView);
    void UnhighlightUnit(AUnitView unitView);
}

/// <summary>Feedback that belongs to the board as a whole: shakes, blocked hits, the highlight of the selected unit.</summary>
public class Effects(SceneObject? blockedAttackParticle, CameraTimelines cameraTimelines, SoundPlayer soundPlayer)
{
    private protected readonly SceneObject? _blockedAttackParticle = blockedAttackParticle;
    private protected readonly CameraTimelines _cameraTimelines = cameraTimelines;
    private protected readonly SoundPlayer _soundPlayer = soundPlayer;

    private readonly List<IVisualsSelectUnitResponder> _selectionResponders = [];
    private AUnitView? _highlightedUnit;

    /// <param name="overrideParticle">What the unit shows instead.</param>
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

    /// <summary>For the few moments that everybody must see.</summary>
    public void LeanTo(Vector3 place, float nearer = 0.1f, float seconds = 0.7f) => _cameraTimelines?.LeanTo(place, nearer, seconds);

    public void AddSelectionResponder(IVisualsSelectUnitResponder responder)
    {
        if (!_selectionResponders.Contains(responder)) _selectionResponders.Add(responder);
    }

    /// <summary>One unit at a time.</summary>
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
