#nullable disable annotations
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>One moment that sounds.</summary>
public sealed class SoundEvent : Asset
{
    public string wwiseEvent;
}

/// <summary>The one player of all sounds; what happens has a method, what it sounds like is told by the sound set-up.</summary>
public class SoundPlayer
{
    /// <summary>None until the application has made one.</summary>
    public static SoundPlayer Instance { get; protected set; }

    public virtual void PlaySfx(SoundEvent soundEvent) { }
    public virtual void OnUnitDeploy() { }
    public virtual void OnUnitRemoved() { }
    public virtual void OnUnitSelected() { }
    public virtual void OnUnitDeselected() { }
    public virtual void OnUnitKilled() { }
    public virtual void OnOnslaughtSpawnEnemyInCastle() { }
    public virtual void OnBlock() { }
    public virtual void OnCrit() { }
    public virtual void OnOverkill(SoundEvent overkillSound) { }
    public virtual void OnEnterTile(UnitMovementType movementType, int style, int variation, string tileId) { }
}

/// <summary>A sound that can be ended.</summary>
public sealed class StoppableSound;

/// <summary>Plays a sound from a template.</summary>
public sealed class PlaySoundEffect : Behaviour;
