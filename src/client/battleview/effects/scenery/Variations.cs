using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

// Random variations, rotations and sizes, so that no two objects of a kind look alike

/// <summary>Shows one of several variations, which may have variations of their own.</summary>
public sealed class ShowVariation : Behaviour
{
    private const int Turns = 7, Degrees = 60;

    public bool ApplyRandomRotation, UseChildren = true, RunOnStart = true;
    public List<Transform> Variations = [];
    private static int _seed = -1;
    private Transform? _selection;

    public bool HasSelection() => _selection != null;

    /// <summary>The chosen variation; null before the choice.</summary>
    public SceneObject? GetSelection() => _selection?.SceneObject;

    /// <summary>A copy of the list of variations, so that changes to it don't affect the choice.</summary>
    public List<Transform> GetAll() => [.. Variations];

    /// <summary>Chooses a variation, unless that has been done.</summary>
    public void MakeSelection()
    {
        if (HasSelection()) return;
        if (_seed == -1) _seed = Clock.Frame;
        // Each object gets the next seed, so that the choice doesn't use up random numbers of other code.
        Random dice = new(++_seed);
        if (UseChildren) Variations = [.. Transform];
        if (Variations.Count == 0) return;
        var chosen = Variations[dice.Next(Variations.Count)];
        HideAllVariations();
        foreach (var variation in Variations)
        {
            var inner = variation.Get<ShowVariation>();
            if (variation != chosen)
            {
                inner?.HideAllVariations();
                continue;
            }
            variation.SceneObject.SetActive(true);
            if (inner is { RunOnStart: false }) inner.MakeSelection();
            if (ApplyRandomRotation) variation.Angles = new(0, Degrees * dice.Next(Turns), 0);
        }
        _selection = chosen;
    }

    public void HideAllVariations()
    {
        foreach (var variation in Variations) variation.SceneObject.SetActive(false);
    }

    protected override void OnStarted()
    {
        if (RunOnStart) MakeSelection();
    }
}

/// <summary>Switches to another idle animation when a figure has been idle for a while.</summary>
public sealed class PlayRandomIdleAnimation : Behaviour
{
    private const string Variation = "Variation", Finished = "IdleFinished";

    /// <summary>The weights of the idle animations.</summary>
    public List<float> Weights = [];

    /// <summary>In seconds.</summary>
    public float Transition = 0.1f;
    private Animator? _animator;
    private UnitViewAnimationEventReceiver? _receiver;

    public void HandleGenericAnimationEvent(ABaseUnitView? unit, string name)
    {
        if (name != Finished || _animator == null || !ActiveAndEnabled) return;
        var (left, chosen) = (Rng.Range(0, Weights.Sum()), 0);
        for (var i = 0; i < Weights.Count; i++)
        {
            if (Weights[i] <= 0 || (left -= Weights[i]) > 0) continue;
            chosen = i;
            break;
        }
        Run(Blend(chosen));
    }

    public IEnumerator Blend(int variation)
    {
        var start = _animator!.Get<float>(Variation);
        for (var t = 0f; t < Transition;)
        {
            t += Clock.Delta;
            _animator.Set(Variation, start + Math.Clamp(t / Transition, 0, 1) * (variation - start));
            yield return null;
        }
    }

    protected override void OnStarted()
    {
        (_animator, _receiver) = (Get<Animator>(), Get<UnitViewAnimationEventReceiver>());
        if (_receiver != null) _receiver.OnGenericEventFired += HandleGenericAnimationEvent;
    }

    protected override void OnDisabled() => StopAll();

    protected override void OnDestroyed()
    {
        if (_receiver != null) _receiver.OnGenericEventFired -= HandleGenericAnimationEvent;
    }
}

/// <summary>Puts an object and its shadow into one of several places with a random rotation.</summary>
public sealed class EnableRandomPosition : Behaviour
{
    private const int Degrees = 60, LeastTurns = 2, TurnsBelow = 5;

    public Transform? targetObject, RootRandomRotationTransform;
    public bool RandomHexRotation;
    public List<SceneObject> GameObjectPositionList = [];
    public List<Transform> Shadows = [];
    private readonly List<Vector3> _shadowsOffsets = [];
    private int _randomObjId;

    public void HideAll()
    {
        foreach (var place in GameObjectPositionList) place.SetActive(false);
    }

    public void SetPositionRandom()
    {
        if (GameObjectPositionList.Count == 0) return;
        _randomObjId = Rng.Range(0, GameObjectPositionList.Count);
        HideAll();
        var place = GameObjectPositionList[_randomObjId];
        place.SetActive(true);
        if (targetObject != null) (targetObject.Position, targetObject.Rotation) = (place.Transform.Position, place.Transform.Rotation);
    }

    public void RotateRandom()
    {
        if (RootRandomRotationTransform == null) KalnViewLogger.Log("RootRandomRotationTransform is null on " + SceneObject.Name, LogTopic.BattleVisuals, LogLevel.Info);
        else RootRandomRotationTransform.Angles = new(0, Degrees * Rng.Range(LeastTurns, TurnsBelow), 0);
    }

    protected override void OnStarted()
    {
        if (targetObject != null) _shadowsOffsets.AddRange(Shadows.Select(shadow => shadow.Position - targetObject.Position));
        SetPositionRandom();
        if (RandomHexRotation) RotateRandom();
        for (var i = 0; i < _shadowsOffsets.Count; i++) Shadows[i].Position = targetObject!.Position + _shadowsOffsets[i] with { Y = Shadows[i].Position.Y - targetObject.Position.Y };
    }
}

/// <summary>Turns its object by a random angle at the start, in degrees within each range.</summary>
public sealed class RandomStartRotation : Behaviour
{
    public float randomRangeXStart, randomRangeXEnd, randomRangeYStart, randomRangeYEnd, randomRangeZStart, randomRangeZEnd;

    protected override void OnStarted() =>
        Transform.LocalAngles = new(Rng.Range(randomRangeXStart, randomRangeXEnd), Rng.Range(randomRangeYStart, randomRangeYEnd), Rng.Range(randomRangeZStart, randomRangeZEnd));
}

/// <summary>Gives its object a random size at the start.</summary>
public sealed class RandomStartScale : Behaviour
{
    public float randomRangeMin = 0.5f, randomRangeMax = 1;
    public Curve randomDistribution = Curve.Linear(0, 1);

    /// <summary>Whether a new size is chosen each time the object appears, not only the first time.</summary>
    public bool onEnable;

    public void DoIt() => Transform.LocalScale = new(randomRangeMin + (randomRangeMax - randomRangeMin) * Math.Clamp(randomDistribution.At(Rng.Value()), 0, 1));

    protected override void OnStarted()
    {
        if (!onEnable) DoIt();
    }

    protected override void OnEnabled()
    {
        if (onEnable) DoIt();
    }
}

/// <summary>Turns its object by a random angle about the chosen axes at the start.</summary>
public sealed class RandomizeRotation : Behaviour
{
    public bool x, y, z;

    protected override void OnStarted()
    {
        var angles = Transform.Angles;
        float Or(bool isRandom, float angle) => isRandom ? Rng.Range(0, 360f) : angle;
        Transform.Angles = new(Or(x, angles.X), Or(y, angles.Y), Or(z, angles.Z));
    }
}

/// <summary>Hides one of several objects after the other, and then none.</summary>
public sealed class ToggleObject : Behaviour
{
    public List<SceneObject> ObjectsToToggle = [];
    public List<string> ObjectsToToggleByName = [];
    private readonly List<SceneObject> _objectsToToggle = [];
    private int _currentObject;

    public void Toggle()
    {
        foreach (var toggled in _objectsToToggle) toggled.SetActive(true);
        if (_currentObject < _objectsToToggle.Count) _objectsToToggle[_currentObject++].SetActive(false);
        else _currentObject = 0;
    }

    protected override void OnStarted()
    {
        foreach (var name in ObjectsToToggleByName)
        {
            if (SceneObject.Find(name) is { } found) _objectsToToggle.Add(found);
            else Log.Write(LogKind.Warning, "Could not find " + name);
        }
        _objectsToToggle.AddRange(ObjectsToToggle);
    }
}
