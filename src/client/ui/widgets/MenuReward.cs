using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;

namespace KalnClient;

/// <summary>The look of a reward that flies to its counter.</summary>
public sealed class MenuRewardSetup : Asset
{
    public SceneObject? rewardIconPrefab, rewardTextPrefab, highlightEffectPrefab;

    /// <summary>An effect that starts to fly before the icons.</summary>
    public SceneObject? effectPrefab;
    public float iconScale = 1;
    public int iconCount = 6;
}

/// <summary>The times of the animation, in seconds, and its sizes.</summary>
public sealed class MenuRewardAnimationSetup : Asset
{
    /// <summary>The smallest scale of an icon, as a share of its full scale.</summary>
    public float randomScaleRange = 1;

    /// <summary>How far the icons spread, in canvas units.</summary>
    public float spawnRange = 120;
    public float spawnDuration = 0.35f, timeBetweenSpawn = 0.04f, moveDelay = 0.2f, moveDuration = 0.5f, timeBetweenMove = 0.06f;
    public float textAppearDuration = 0.25f, textShowDuration = 0.9f, textHideDuration = 0.2f;
    public Ease spawnEase = Ease.CubicOut, spawnScaleEase = Ease.BackOut, moveEase = Ease.CubicIn, moveScaleEase = Ease.QuadIn, textAppearEaseType = Ease.BackOut, textHideEaseType = Ease.QuadIn;

    /// <summary>For developers: repeats the animation, to try out its times.</summary>
    public bool enableTest;
}

/// <summary>Celebrates a reward: icons burst from a place and fly to the counter, and a text appears where they start.</summary>
public sealed class MenuReward : Behaviour
{
    /// <summary>The sorting order, which is above all pages.</summary>
    private const int Order = 900;
    private const float LeftAfterFlight = 0.5f, TextInFront = 0.1f;

    public MenuRewardSetup setup = new();
    public MenuRewardAnimationSetup animation = new();

    /// <summary>The counter that the icons fly to.</summary>
    public Transform? rewardTargetLocator;
    public Transform? iconContainer;

    private Transform Container => iconContainer ?? Transform;

    /// <param name="onStartCountup">Called when the last icon has started to fly.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "The text tells the amount, and as many icons fly for any.")]
    public void ShowReward(Vector3 fromWorldPosition, string text, int amount, float zOffset = 0, Action? onStartCountup = null)
    {
        var canvas = GetOrAddComponent<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, Order);
        var from = Container.ToLocal(fromWorldPosition) + new Vector3(0, 0, zOffset);
        Run(animation.enableTest ? Test(from, text) : Sequence(from, text, onStartCountup));
    }

    public float GetCountupDelay() => animation.spawnDuration + animation.timeBetweenSpawn * setup.iconCount + animation.moveDelay + animation.moveDuration;
    public float GetCountupDuration() => MathF.Max(0.01f, animation.timeBetweenMove * setup.iconCount);

    /// <summary>Removes the icons that are still flying.</summary>
    protected override void OnDisabled()
    {
        foreach (var flying in Container.ToArray()) Destroy(flying.SceneObject);
    }

    private IEnumerator Test(Vector3 from, string text)
    {
        while (animation.enableTest)
        {
            for (var sequence = Sequence(from, text, null); sequence.MoveNext();) yield return sequence.Current;
            yield return new WaitSeconds(animation.moveDuration + 1);
        }
    }

    private IEnumerator Sequence(Vector3 from, string text, Action? onStartCountup)
    {
        Spawn(setup.highlightEffectPrefab, from);
        var effect = Spawn(setup.effectPrefab, from);
        List<Transform> flying = effect == null ? [] : [effect];
        for (var i = 0; i < setup.iconCount; i++)
            if (Spawn(setup.rewardIconPrefab, from) is { } icon) flying.Add(icon);
        Run(ShowText(from, text));
        foreach (var (i, icon) in flying.Index())
        {
            Move(icon, from + new Vector3(Dice(), Dice(), 0), animation.spawnDuration, animation.spawnEase);
            if (icon != effect) Scale(icon, setup.iconScale * (animation.randomScaleRange + (1 - animation.randomScaleRange) * Rng.Value()), animation.spawnDuration, animation.spawnScaleEase);
            if (animation.timeBetweenSpawn > 0 && i < flying.Count - 1) yield return new WaitSeconds(animation.timeBetweenSpawn);
        }
        yield return new WaitSeconds(animation.spawnDuration + animation.moveDelay);
        var to = rewardTargetLocator == null ? from : Container.ToLocal(rewardTargetLocator.Position) with { Z = from.Z };
        foreach (var (i, icon) in flying.Index())
        {
            Move(icon, to, animation.moveDuration, animation.moveEase);
            Scale(icon, 0, animation.moveDuration, animation.moveScaleEase);
            // The leading effect keeps its trail until all icons have arrived.
            var trail = icon == effect ? animation.moveDuration + animation.timeBetweenMove * (setup.iconCount + 1) : 0;
            Destroy(icon.SceneObject, animation.moveDuration + LeftAfterFlight + trail);
            if (animation.timeBetweenMove > 0 && i < flying.Count - 1) yield return new WaitSeconds(animation.timeBetweenMove);
        }
        onStartCountup?.Invoke();

        float Dice() => (Rng.Value() * 2 - 1) * animation.spawnRange;
    }

    private IEnumerator ShowText(Vector3 at, string text)
    {
        if (Spawn(setup.rewardTextPrefab, at - new Vector3(0, 0, TextInFront)) is not { } words) yield break;
        if (words.SceneObject.GetInChildren<TextLabel>(inactive: true) is [var label, ..]) label.Text = text;
        words.LocalScale = default;
        Scale(words, 1, animation.textAppearDuration, animation.textAppearEaseType);
        yield return new WaitSeconds(animation.textAppearDuration + animation.textShowDuration);
        Scale(words, 0, animation.textHideDuration, animation.textHideEaseType).OnDone(() => Destroy(words.SceneObject));
    }

    private Transform? Spawn(SceneObject? template, Vector3 at)
    {
        if (template == null) return null;
        var it = EngineObject.Clone(template, Container).Transform;
        it.SceneObject.SetActive(true);
        it.LocalPosition = at;
        return it;
    }

    private static void Move(Transform it, Vector3 to, float seconds, Ease ease) => Tween.To(it, () => it.LocalPosition, at => it.LocalPosition = at, to, seconds, ease);
    private static Tween Scale(Transform it, float to, float seconds, Ease ease) => Tween.To(it, () => it.LocalScale, size => it.LocalScale = size, new Vector3(to), seconds, ease);
}
