using Engine;
using KalnBattle;

namespace KalnClient;

public enum UnitHandednessType { Right = 0, Left = 1, Both = 2 }

public enum UnitMovementType { Light = 0, Medium = 1, Heavy = 2, Giant = 3, Levitating = 4 }

/// <summary>What one type of unit looks like, and how it moves and dies. Times are seconds.</summary>
public sealed class KalnUnitType : Asset
{
    /// <summary>May be shown to players.</summary>
    public bool isReady;
    public bool IsMachineOfWar;
    public string unitId = "", deprecatedUnitId = "", assetNaming = "";

    /// <summary>The models for the battle, for lists and for the stage.</summary>
    public AssetReference<SceneObject>? Prefab, MidPrefab, StagePrefab;
    public AssetReference<Texture>? OverrideUnlockStageReflectionCubemap;
    public UnitHandednessType Handedness;
    public float HandednessCorrectionEulerAngle = 8;
    public AssetReference<Sprite>? Sprite, ComingSoonSprite, RoundPortrait, TinyRoundPortrait;
    public bool FixedSpawn, NoRotationOnHit, PlaySpawnTimeline, WaitForIdleAfterSpawn;
    public float UnitHudYOffset;

    /// <summary>The ability whose visuals play the normal attack.</summary>
    public ActiveAbilityType NormalAttackType = ActiveAbilityType.Brem_NormalAttack;

    /// <summary>So small that it is raised on tiles with shrubs.</summary>
    public bool ElevateInBushes;
    public bool PlayNoOverkill, PlayNoOverkillEffect, PlayNoFadeOnDeath, UseDelayOnDeath, UseCustomDelayOnDeathDuration;
    public float CustomDelayOnDeathDuration = 0.5f;

    /// <summary>The part of a step that is left to go, over the step.</summary>
    public Curve? MoveTween;
    public UnitMovementType MovementType;
    public float FlyingUnitArcHeight = 3;

    /// <summary>For one tile.</summary>
    public float MoveDuration = 0.1f;
    public float DelayBeforeMove, DelayAfterMove;
    public bool ShowCameraShakeAfterMove;
    public SoundEvent? SoundAfterMove;
    public UnitCameraSettings CameraSettings = new();
    public AssetReference<Sprite>? ActionPose;
    public bool UseLocalOffset;
    public Vector3 LocalOffset;
    public bool UseMachineOfWarLocalOffset, DebugUpdateMowLocalOffsetRealtime;
    public List<MachineOfWarPositionOffset> MachineOfWarLocalOffset = [];
    public SceneObject? OverrideBlockVisual;
    public bool DontPlayReviveEffect;
    private Dictionary<MachineOfWarPosition, Vector3>? _machineOfWarLocalOffset;

    public Vector3 GetMachineOfWarLocalOffset(MachineOfWarPosition position)
    {
        if (_machineOfWarLocalOffset == null)
        {
            _machineOfWarLocalOffset = [];
            foreach (var entry in MachineOfWarLocalOffset) _machineOfWarLocalOffset.TryAdd(entry.Position, entry.Offset);
        }
        return _machineOfWarLocalOffset.GetValueOrDefault(position);
    }

    public sealed class MachineOfWarPositionOffset
    {
        public MachineOfWarPosition Position;
        public Vector3 Offset;
    }

    /// <summary>How the unit is shown close up. Without values every question gives none.</summary>
    public sealed class UnitCameraSettings
    {
        public static readonly UnitCameraSettings Empty = new() { HasValues = false };

        public Vector3 _position = new(0, 161, 733), _rotation;
        public float _fieldOfView = 27;
        public Vector3 _unitRotation;
        public float _hdsUnitY;
        public Vector3 _hdsUnitOffset;
        public float _stageScale = 1, _podiumScale = 1, _stageUnitY, _stagePodiumY;

        /// <summary>Whether event stages have values of their own.</summary>
        public bool OverrideStageValues;
        public float _eventStageScale = 1, _eventPodiumScale = 1, _eventStageUnitY, _eventStagePodiumY;
        public bool HasValues = true;

        public Vector3? Position => HasValues ? _position : null;
        public Vector3? Rotation => HasValues ? _rotation : null;
        public Vector3? UnitRotation => HasValues ? _unitRotation : null;
        public Vector3? HDSUnitOffset => HasValues ? _hdsUnitOffset : null;
        public float? HDSUnitY => HasValues ? _hdsUnitY : null;
        public float? FieldOfView => HasValues ? _fieldOfView : null;
        public float? StageScale(bool isEvent) => Pick(isEvent, _stageScale, _eventStageScale);
        public float? PodiumScale(bool isEvent) => Pick(isEvent, _podiumScale, _eventPodiumScale);
        public float? StageUnitY(bool isEvent) => Pick(isEvent, _stageUnitY, _eventStageUnitY);
        public float? StagePodiumY(bool isEvent) => Pick(isEvent, _stagePodiumY, _eventStagePodiumY);

        private float? Pick(bool isEvent, float normal, float ofEvent) => !HasValues ? null : isEvent && OverrideStageValues ? ofEvent : normal;
    }
}

/// <summary>One unit, and how it is shown close up.</summary>
public sealed class CurrentlyMidPolyDisplayedUnitCameraSettings : Asset
{
    public AssetReference<SceneObject>? _currentlyMidPolyDisplayedUnitAsset;
    public KalnUnitType.UnitCameraSettings _currentlyMidPolyDisplayedUnitCameraSettings = new();
}
