/*
 * Plays one effect side by side from the pool and as a fresh copy, so that leftovers in the pooled
 * one show up. The page builds a playground with two roots and two signs, and its Again timer
 * calls Go, which only sets a flag. The next OnFrame runs Prepare, which hands back the last
 * pooled effects and refills the pool, and the OnFrame after that runs Play. The pool reports
 * through its Taken event whether a copy was new, and the signs react only while showResult is
 * set.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>The effect that a playground plays: one template, or an effect of an object with several.</summary>
public sealed class EffectPlaygroundConfig
{
    /// <summary>
    /// If both are set, Prepare uses the package. Play falls back to effect when effectName is
    /// empty or a copy of the package carries no NamedEffects.
    /// </summary>
    public SceneObject? effect, effectPackage;
    public string effectName = "";
    /// <summary>Whether the effect moves while it plays.</summary>
    public bool move;

    public EffectPlaygroundConfig() { }
    /// <summary>
    /// Lets SetConfig keep its own values, so a caller who later changes its config does not alter
    /// a running playground. The templates themselves stay shared.
    /// </summary>
    public EffectPlaygroundConfig(EffectPlaygroundConfig other) => (effect, effectPackage, effectName, move) = (other.effect, other.effectPackage, other.effectName, other.move);
}

/// <summary>Plays an effect twice, once from the pool and once as a fresh copy, and tells whether the pool had an idle copy. Both must look the same.</summary>
public sealed class EffectPlayground : Behaviour
{
    public Transform pooledRoot = null!, instantiatedRoot = null!;
    public SceneObject poolSuccess = null!, poolFail = null!;
    /// <summary>
    /// The fresh side lies in effects, under instantiatedRoot, and the pooled side in effects2,
    /// under pooledRoot. Both are null unless Prepare has copied a package.
    /// </summary>
    public NamedEffects? effects, effects2;
    /// <summary>
    /// The first two are the pending steps of a cycle. The third is true only around the one call
    /// whose use of the pool is to be judged.
    /// </summary>
    public bool prepare, play, showResult;
    /// <summary>
    /// Kept so that OnDestroyed leaves the same instance that OnCreated joined.
    /// </summary>
    private EffectPool _pool = null!;

    public EffectPlaygroundConfig config { get; private set; } = new();

    public void SetConfig(EffectPlaygroundConfig other)
    {
        // Reset runs while the old config is still in place, so it sets the swing by the old move.
        // Call Reset again afterwards to apply the new one, as Make does.
        if (other.effect != config.effect || other.effectPackage != config.effectPackage) Reset();
        config = new(other);
    }

    public void Go() => prepare = true;

    public void Reset()
    {
        foreach (var root in (Transform[])[pooledRoot, instantiatedRoot])
        {
            DestroyChildren(root);
            if (root.SceneObject.Get<Swing>() is { } swing) swing.Enabled = config.move;
            // Swing may have stopped the root at any height from 0 to 1.6, so it is put back on
            // the ground.
            root.LocalPosition = root.LocalPosition with { Y = 0 };
        }
        EffectPool.Clear();
    }

    public void Prepare()
    {
        DestroyChildren(instantiatedRoot);
        // Pooled effects are released instead of destroyed, so that Play can get a used one back.
        // The array is a snapshot, as releasing a child may change the list that is walked.
        foreach (var child in pooledRoot.ToArray()) EffectPool.Release(child.SceneObject);
        foreach (var made in (NamedEffects?[])[effects, effects2])
            if (made != null) Destroy(made.SceneObject);
        (effects, effects2) = (null, null);
        if (config.effectPackage is { } package)
        {
            (effects, effects2) = (Copy(package, instantiatedRoot).Get<NamedEffects>(), Copy(package, pooledRoot).Get<NamedEffects>());
            EffectPool.PrewarmEffects(effects, 1);
        }
        else EffectPool.Prewarm(config.effect, 1);
        (prepare, play) = (false, true);
    }

    public void Play()
    {
        // The handlers only ever switch a sign on, so both must be dark before each play.
        poolSuccess.SetActive(false);
        poolFail.SetActive(false);
        play = false;
        if (effects != null && effects2 != null && config.effectName != "")
        {
            // The fresh effect plays before showResult is set, so nothing it does can light a
            // sign.
            effects.PlayEffectWithParameters(config.effectName, new() { parent = instantiatedRoot.SceneObject, forceUnpooled = true });
            showResult = true;
            effects2.PlayEffectWithParameters(config.effectName, new() { parent = pooledRoot.SceneObject });
            showResult = false;
        }
        else if (config.effect is { } effect)
        {
            showResult = true;
            // Only this call is judged. The copy below is cloned without the pool and comes after
            // the flag is cleared.
            EffectPool.Get(effect).Transform.SetParent(pooledRoot, false);
            showResult = false;
            Copy(effect, instantiatedRoot);
        }
    }

    /// <summary>
    /// Keeps a sign lit once it is on. Both signs can light in one play if an effect takes several
    /// copies, one new and one idle.
    /// </summary>
    public void HandleOnInstanceCreated() => poolFail.SetActive(poolFail.ActiveSelf || showResult);
    public void HandleOnInstancePooled() => poolSuccess.SetActive(poolSuccess.ActiveSelf || showResult);

    protected override void OnCreated() => (_pool = EffectPool.GetInstance()).Taken += HandleOnTaken;
    protected override void OnDestroyed() => _pool.Taken -= HandleOnTaken;

    protected override void OnFrame()
    {
        // One step runs per frame, and prepare goes first. If Go is called while a play is
        // pending, the effect is prepared again and then played once.
        if (prepare) Prepare();
        else if (play) Play();
    }

    private void HandleOnTaken(bool isNew)
    {
        if (isNew) HandleOnInstanceCreated();
        else HandleOnInstancePooled();
    }

    private static SceneObject Copy(SceneObject template, Transform parent)
    {
        var copy = Clone(template, parent);
        // The package template is kept inactive by Make, so the copy is switched on here.
        copy.SetActive(true);
        return copy;
    }

    private static void DestroyChildren(Transform root)
    {
        foreach (var child in root.ToArray()) Destroy(child.SceneObject);
    }

    /// <summary>Moves the objects below it up and down.</summary>
    public sealed class Swing : Behaviour
    {
        /// <summary>
        /// The height runs from 0 to 1.6, as the sine goes from -1 to 1. Both roots read the same
        /// clock, so the two effects move in step and stay comparable.
        /// </summary>
        protected override void OnFrame() => Transform.LocalPosition = Transform.LocalPosition with { Y = 0.8f + 0.8f * MathF.Sin(Clock.Now * 4) };
    }
}

/// <summary>Shows each kind of effect from the pool beside a fresh copy, again and again. A difference means that the pool did not reset its copy.</summary>
internal sealed class EffectPlaygroundPage : ModelPage
{
    private static readonly string[] _names = ["hit", "loop"];
    private int _name;
    private bool _moves;

    public override string Name => "pooled";
    public override int Order => 33;
    protected override int Columns => 2;
    protected override Vector2 Cell => new(9.6f, 6.9f);
    protected override float Pitch => 40;
    protected override SceneObject? Place() => null;

    /// <summary>
    /// The list is built once, but its functions read _name and _moves when they are called, so a
    /// changed control takes effect when the sheet is filled again. Trails move in either case.
    /// Elements repeat after ten kinds, so kind 12 gets element 2.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models => field ??=
    [
        ("One of several: pooled, fresh", () => Make(new() { effectPackage = EffectLayerPage.CreateEffects().SceneObject, effectName = _names[_name], move = _moves })),
        .. EffectArt.Kinds.Select((kind, i) => ($"{char.ToUpperInvariant(kind[0])}{kind[1..]}: pooled, fresh",
            (Func<SceneObject>)(() => Make(new() { effect = EffectArt.Load(kind, (Element)(i % 10)), move = _moves || kind == "trail" })))),
    ];

    /// <summary>
    /// Each control stores its value and then fills the sheet again, because a running playground
    /// holds its own copy of the config.
    /// </summary>
    public override void Open(GallerySheet sheet)
    {
        base.Open(sheet);
        sheet.Controls =
        [
            new DebugToggle("Carry them about", () => _moves, on =>
            {
                _moves = on;
                sheet.Again();
            }),
            new DebugChoice("The one of several", _names, () => _name, to =>
            {
                _name = to;
                sheet.Again();
            }),
        ];
    }

    /// <summary>
    /// The roots and signs must be assigned before SetConfig, which may call Reset, and that walks
    /// both roots.
    /// </summary>
    private static SceneObject Make(EffectPlaygroundConfig config)
    {
        SceneObject place = new("Playground");
        var it = place.Add<EffectPlayground>();
        (it.pooledRoot, it.instantiatedRoot) = (Root(-2.3f), Root(2.3f));
        (it.poolSuccess, it.poolFail) = (Sign("from the pool", Palette.Cyan), Sign("made anew", Palette.Gold));
        it.SetConfig(config);
        // The effect is reset, as it may have been moved before.
        it.Reset();
        // The package becomes a child of the playground and is hidden, so only its copies are
        // seen.
        config.effectPackage?.Transform.SetParent(place.Transform, false);
        config.effectPackage?.SetActive(false);
        place.Add<Again>();
        return place;

        Transform Root(float x)
        {
            SceneObject root = new("Root");
            root.Transform.SetParent(place.Transform, false);
            root.Transform.LocalPosition = new(x, 0, 0);
            root.Add<EffectPlayground.Swing>();
            return root.Transform;
        }

        // Both signs share one place above the pooled side and stay hidden until a handler lights
        // one.
        SceneObject Sign(string words, Color color)
        {
            var sign = new SceneObject("Sign").Add<TextMesh>();
            sign.Transform.SetParent(place.Transform, false);
            (sign.Transform.LocalPosition, sign.Text, sign.Color, sign.Size) = (new(-2.3f, 3.4f, 0), words, color, 0.5f);
            sign.SceneObject.SetActive(false);
            return sign.SceneObject;
        }
    }

    private sealed class Again : Behaviour
    {
        private float _left;

        protected override void OnFrame()
        {
            // The field starts at 0, so the first frame already calls Go, and later ones wait 1.9
            // on the clock.
            if ((_left -= Clock.Delta) > 0) return;
            _left = 1.9f;
            Get<EffectPlayground>()!.Go();
        }
    }
}
