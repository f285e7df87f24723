#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>An effect's visuals that react to the selected unit.</summary>
public interface IVisualsSelectUnitResponder
{
    void Highlight(AUnitView unitView);
    void UnhighlightUnit(AUnitView unitView);
}

/// <summary>Feedback that belongs to the board as a whole: shakes, blocked hits, the highlight of the selected unit.</summary>
public class Effects(SceneObject blockedAttackParticle, CameraTimelines cameraTimelines, SoundPlayer soundPlayer)
{
    private protected readonly SceneObject _blockedAttackParticle = blockedAttackParticle;
    private protected readonly CameraTimelines _cameraTimelines = cameraTimelines;
    private protected readonly SoundPlayer _soundPlayer = soundPlayer;

    public void BlockedAttack(Vector3 worldPosition, SceneObject overrideParticle = null) { }
    public void CriticalAttack() { }
    public void Overkill() { }
    public void PlayDefaultCameraShake(float multiplier = 1) { }
    public void PlayCriticalAttackCameraShake(float multiplier = 1) { }
    public void PlayMinorCameraShake(float multiplier = 1) { }
    public void AddSelectionResponder(IVisualsSelectUnitResponder responder) { }
    public void HighlightUnit(AUnitView unitView) { }
    public void UnhighlightUnit(AUnitView unitView) { }
}
