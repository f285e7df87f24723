using Engine;
using KalnBattle;

namespace KalnClient;

public enum UnitHandednessType { Right = 0, Left = 1, Both = 2 }

public enum UnitMovementType { Light = 0, Medium = 1, Heavy = 2, Giant = 3, Levitating = 4 }

/// <summary>The look of a type of unit, with its movement and its death. Times are in seconds.</summary>
public sealed class KalnUnitType : Asset
{
    /// <summary>Whether players can see the unit.</summary>
    public bool isReady;
    public bool IsMachineOfWar;
    public string unitId = "", deprecatedUnitId = "", assetNaming = "";

    /// <summary>The models for battles, lists and the stage.</summary>
    public AssetReference<SceneObject>? Prefab, MidPrefab, StagePrefab;
    public AssetReference<Texture>? OverrideUnlockStageReflectionCubemap;
    public UnitHandednessType Handedness;
    public float HandednessCorrectionEulerAngle = 8;
    public AssetReference<Sprite>? Sprite, ComingSoonSprite, RoundPortrait, TinyRoundPortrait;
    public bool FixedSpawn, NoRotationOnHit, PlaySpawnTimeline, WaitForIdleAfterSpawn;
    public float UnitHudYOffset;

    /// <summary>The ability whose visuals are used for the normal attack.</summary>
    public ActiveAbilityType NormalAttackType = ActiveAbilityType.Brem_NormalAttack;

    /// <summary>Whether the unit is so small that it is raised on tiles with shrubs.</summary>
    public bool ElevateInBushes;
    public bool PlayNoOverkill, PlayNoOverkillEffect, PlayNoFadeOnDeath, UseDelayOnDeath, UseCustomDelayOnDeathDuration;
    public float CustomDelayOnDeathDuration = 0.5f;

    /// <summary>The remaining share of a step over its duration.</summary>
    public Curve? MoveTween;
    public UnitMovementType MovementType;
    public float FlyingUnitArcHeight = 3;

    /// <summary>The duration for a tile.</summary>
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

    /// <summary>The camera for close views of the unit. Without values all methods return null.</summary>
    public sealed class UnitCameraSettings
    {
        public static readonly UnitCameraSettings Empty = new() { HasValues = false };

        public Vector3 _position = new(0, 161, 733), _rotation;
        public float _fieldOfView = 27;
        public Vector3 _unitRotation;
        public float _hdsUnitY;
        public Vector3 _hdsUnitOffset;
        public float _stageScale = 1, _podiumScale = 1, _stageUnitY, _stagePodiumY;

        /// <summary>Whether event stages have their own values.</summary>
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

/// <summary>The camera settings of a unit for close views.</summary>
public sealed class CurrentlyMidPolyDisplayedUnitCameraSettings : Asset
{
    public AssetReference<SceneObject>? _currentlyMidPolyDisplayedUnitAsset;
    public KalnUnitType.UnitCameraSettings _currentlyMidPolyDisplayedUnitCameraSettings = new();
}
