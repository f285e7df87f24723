using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public enum FlyoutType { Meta = 0, BattleSystem = 1, BattleUser = 2 }

/// <inheritdoc cref="IFlyoutManager"/>
/// <remarks>Of each type only so many show at once; what comes on top is dropped. What blows do is scattered around whoever was struck; the rest stays over its unit, and later ones push it up, so that all can be read.</remarks>
public sealed class FlyoutManager : Behaviour, IFlyoutManager
{
    private const float Short = 1.1f, Long = 1.9f, Longest = 2.6f, BetweenQueued = 0.5f;

    /// <summary>Height of the letters that answer a tap on the board.</summary>
    private const float OfRefusal = 44;
    private const int Order = 900, Edge = 20;
    private const string Gain = "green", Loss = "enemy", Armour = "gold", Hint = "text";

    /// <summary>The sign of whoever leaves the battle, of their own will or not.</summary>
    private const string Gone = "ghost";

    /// <summary>How far scattered ones stand from their unit, less than half the way to the next one.</summary>
    private const float LeastAside = 0.5f, MostAside = 1.5f;

    private static readonly int[] _maxFlyouts = [3, 100, 3], _quadrantsOrder = [0, 2, 3, 1];
    private static readonly (int X, int Z)[] _quadrants = [(-1, 1), (1, 1), (1, -1), (-1, -1)];

    private readonly int[] _activeFlyouts = new int[3];
    private readonly Stack<PoolableFlyout> _free = [];
    private readonly Stack<DamageHud> _freeDamage = [];
    private readonly Stack<RefillHud> _freeRefills = [];
    private readonly Stack<LocalizedTextImageFlyout> _freeSigns = [];
    private readonly Stack<MessageFlyout> _freeMessages = [];
    private readonly List<PoolableFlyout> _shown = [];
    private readonly Queue<Action> _queuedFlyouts = [];
    private readonly UnitRoom _room = new();
    private RectTransform _overBoard = null!;
    private Routine? _queueRoutine;
    private Camera? _cameraRendering3D;

    /// <summary>The heaviest blow of the battle so far.</summary>
    private int _heaviest;

    /// <summary>The manager on a canvas of its own, over everything else. What is said of the board stays below the popups that cover it.</summary>
    public static FlyoutManager Create()
    {
        var canvas = new SceneObject("Flyouts", typeof(Canvas), typeof(CanvasScaler)) { KeepAcrossScenes = true };
        canvas.Get<CanvasScaler>()!.Expand = true;
        canvas.Get<Canvas>()!.SortingOrder = Order;
        var it = canvas.Add<FlyoutManager>();
        it._overBoard = Shape.New<RectTransform>("OverBoard", "", canvas).Stretch();
        var layer = it._overBoard.SceneObject.Add<Canvas>();
        (layer.OverrideSorting, layer.SortingOrder) = (true, 840);
        return it;
    }

    public void SetupBattle(Camera mainCamera) => (_cameraRendering3D, _heaviest) = (mainCamera, 1);

    /// <summary>Without the names of abilities and effects one sees whether these are known by their looks.</summary>
    public bool NamesAbilities { get; set; } = true;

    public bool IsShowingDamage => _shown.Exists(static flyout => flyout is DamageHud or LocalizedTextImageFlyout { IsPointing: true });

    /// <summary>What is written on the screen just now, in pixels.</summary>
    internal IEnumerable<Rect> Words => _shown.Select(static it => it.OnScreen);

    protected override void OnLateFrame()
    {
        for (var i = _shown.Count - 1; i >= 0; i--) _shown[i].Place(_shown, i);
    }

    // Menus
    public void ShowGenericMessage(Action<Localize> localizeAction, SceneObject source)
    {
        if (source == null) return;
        RiseOver(source);
        if (source.Transform is not RectTransform control) ShowGenericMessage(localizeAction, source.Transform.Position);
        else if (_shown.Find(it => it is MessageFlyout shown && shown.IsAbout(control)) is MessageFlyout known) known.ShowMessage(localizeAction, control);
        else
            Show(FlyoutType.Meta, _freeMessages, () => MessageFlyout.Create(SceneObject), default, null, Longest, flyout => flyout.ShowMessage(localizeAction, control));
    }
    public void ShowGenericMessage(Action<Localize> localizeAction, Vector3 worldPositionSource) => Message(FlyoutType.Meta, worldPositionSource, null, localizeAction);
    public void ShowGenericMessage(string messageTerm, SceneObject source) => ShowGenericMessage(text => text.Term = messageTerm, source);
    public void ShowGenericMessage(string messageTerm, Vector3 worldPositionSource) => Message(FlyoutType.Meta, worldPositionSource, null, text => text.Term = messageTerm);
    public void ShowGenericNonLocaMessage(string message, SceneObject source)
    {
        RiseOver(source);
        Create(FlyoutType.Meta, PlaceOf(source), null, Hint, Long, flyout => flyout.Label.Text = message);
    }

    /// <summary>Popups lie above each other, and some above all pages.</summary>
    private void RiseOver(SceneObject source)
    {
        if (source != null && source != SceneObject && source.GetInParents<Canvas>(true) is { } page) Get<Canvas>()!.SortingOrder = Math.Max(Order, Math.Max(page.SortingOrder, page.Root.SortingOrder) + 1);
    }

    private Vector3 PlaceOf(SceneObject source) =>
        source != null && source.GetInParents<Canvas>(true) != null && source.Get<RectTransform>() is { } place ? Transform.ToWorld(new((place.OnScreen().Center - Display.Size / 2) / BattleShape.Unit, 0)) : default;

    public void ShowCheatOverrideMessage(Action onFinish) => Run(CheatOverride(onFinish));

    // Answers to what the player tried
    public void ShowAbilityError(IBrokenTargetingRule brokenRule, Vector3 worldPositionSource, bool forHudUi)
    {
        // Ranges are seen on the board.
        if (brokenRule.Type == TargetingRule.TargetIsInRange && !forHudUi) ShowOutOfRange(worldPositionSource);
        // Whoever stands too near is not out of reach.
        else if (brokenRule.Type.IsRangeRule()) Reach(text => KalnLocalization.Flyouts.AbilityError(brokenRule, text), worldPositionSource, forHudUi);
        else Create(FlyoutType.BattleUser, worldPositionSource, forHudUi ? null : _cameraRendering3D, Hint, Long, flyout => KalnLocalization.Flyouts.AbilityError(brokenRule, flyout.Text));
    }

    public void ShowOutOfRange(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.OutOfRange, worldPositionSource, forHudUi: false);
    public void ShowDeepstrikeOntoPowerUp(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.BattleFlyout_Deepstrike_PowerUp, worldPositionSource, forHudUi: false);
    public void ShowSelectEnemy(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.SelectEnemy, worldPositionSource, forHudUi: false);
    public void ShowSelectFriend(Vector3 worldPositionSource) => Reach(text => text.Term = "UI/BattleFlyout_SelectFriend", worldPositionSource, forHudUi: false);
    public void ShowNoTargetsInfRange(Vector3 worldPositionSource, bool forHudUi) => Reach(KalnLocalization.Flyouts.NoTargetsInRange, worldPositionSource, forHudUi);
    public void ShowNobodyToStrike(Vector3 worldPositionSource) => User("NobodyToStrike", worldPositionSource);
    public void ShowFriendsTooNear(string ability, string friends, Vector3 worldPositionSource) =>
        User(text => text.Show("UI/BattleFlyout_FriendsTooNear", ("ABILITY", ability), ("NAMES", friends)), worldPositionSource);
    public void ShowSparesFriends(Vector3 worldPositionSource) => User("SparesFriends", worldPositionSource);
    public void ShowFriendAgain(Vector3 worldPositionSource) => User("FriendAgain", worldPositionSource);
    public void ShowCannotGo(Vector3 worldPositionSource, CannotGo why) => User($"CannotGo_{why}", worldPositionSource);
    public void ShowCannotStrike(Vector3 worldPositionSource, CannotStrike why) => User($"CannotStrike_{why}", worldPositionSource);
    public void ShowNoTargetsOnBoard(Vector3 worldPositionSource, bool forHudUi) => Reach(KalnLocalization.Flyouts.AbilityErrorGeneric, worldPositionSource, forHudUi);
    public void ShowNoActionsLeft(Vector3 worldPositionSource) => User(KalnLocalization.Flyouts.NoActionsLeft, worldPositionSource);
    public void ShowEnemyTurn(Vector3 worldPositionSource) => User(KalnLocalization.Flyouts.EnemyTurn, worldPositionSource);
    public void ShowAmmoReductionFlyout(Vector3 position, int cost) => Sign(FlyoutType.BattleUser, RewardWidget.SignOf(ResourceType.machinesOfWarAmmo), text => text.SetRawText($"-{cost}"), position, Loss, Short, OfRefusal, is2d: true);

    // What happens in the battle

    public void ShowHpAndArmorAndShieldChange(
        int healthDamage, int armorDamage, int shieldDamage, Vector3 worldPositionSource, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal, DamageType? armorType,
        bool isFriend = true)
    {
        if (healthDamage == 0 && armorDamage == 0 && shieldDamage == 0 && !wasBlocked && !wasEvaded && !wasWoundedBeforeHeal) return;
        Show(
            FlyoutType.BattleSystem, _freeDamage, () => DamageHud.Create(SceneObject), worldPositionSource, _cameraRendering3D, Short,
            flyout =>
            {
                flyout.ShowDamage(healthDamage, armorDamage, armorType ?? DamageType.Physical, shieldDamage, wasBlocked, wasEvaded, wasWoundedBeforeHeal, isFriend);
                flyout.Weight = Weigh(flyout);
            },
            RandomizeBattleFlyoutPositionIfNecessary(worldPositionSource));
    }

    /// <summary>Each blow is told beside those before it. Only the place of the first one is exact.</summary>
    internal Vector3 RandomizeBattleFlyoutPositionIfNecessary(Vector3 position)
    {
        // Names stand beside whoever acts, not where the blows land.
        var count = _activeFlyouts[(int)FlyoutType.BattleSystem] - _shown.Count(static flyout => flyout is LocalizedTextImageFlyout { IsPointing: true });
        if (count < 1) return position;
        var (x, z) = _quadrants[_quadrantsOrder[count % _quadrantsOrder.Length]];
        return new(position.X + Rng.Range(LeastAside, MostAside) * x, 0, position.Z + Rng.Range(LeastAside, MostAside) * z);
    }

    /// <summary>What weighs more is written larger.</summary>
    private float Weigh(DamageHud number)
    {
        _heaviest = Math.Max(_heaviest, Math.Max(1, number.Total));
        return 0.85f + 0.2f * MathF.Sqrt(number.Total / (float)_heaviest);
    }

    public void ShowCriticalAttack(Vector3 worldPositionSource) => Scattered(StatChange.LookOf(new("critDmg")).Sign, KalnLocalization.Flyouts.CriticalAttack, worldPositionSource);
    public void ShowOverkillAttack(Vector3 worldPositionSource) => Scattered("broken", KalnLocalization.Flyouts.OverkillAttack, worldPositionSource);
    public void ShowFled(Vector3 worldPositionSource) =>
        Sign(FlyoutType.BattleSystem, Own(KalnVisuals.Configuration?.UnitFledSprite) ?? Of(Gone, Hint), KalnLocalization.Flyouts.Fled, worldPositionSource, Hint, Short);
    public void ShowExecuted(Vector3 worldPositionSource) => System(Gone, KalnLocalization.Flyouts.Executed, worldPositionSource, Loss);
    public void ShowMissed(Vector3 worldPositionSource) => System("", KalnLocalization.Flyouts.Missed, worldPositionSource, Hint);

    public void ShowRefill(int drunkPctGained, Vector3 worldPositionSource)
    {
        if (drunkPctGained != 0) Show(FlyoutType.BattleSystem, _freeRefills, () => RefillHud.Create(SceneObject), worldPositionSource, _cameraRendering3D, Long, flyout => flyout.Show(drunkPctGained));
    }

    public void ShowAbility(Vector3 worldPositionSource, string abilityId, bool isActive, Transform? owner = null)
    {
        if (!NamesAbilities) return;
        var name = HudTexts.AbilityName(abilityId);
        worldPositionSource -= LocalizedTextImageFlyout.HeadHeight;
        if (_shown.Exists(it => it is LocalizedTextImageFlyout sign && sign.Repeat(name, worldPositionSource))) return;
        Sign(FlyoutType.BattleSystem, (KalnVisuals.AbilitySprite(abilityId, isActive), Color.White), text => text.SetRawText(name), worldPositionSource, Hint,
            isActive ? Long : Short, isActive ? 38 : 32, isPointing: true, owner);
    }
    public void ShowEffectLevelIncreased(Vector3 worldPositionSource, EffectType effect, int amount)
    {
        if (NamesAbilities) QueueOrStartFlyout(() => Sign(FlyoutType.BattleSystem, Of(effect), text => KalnLocalization.Flyouts.EffectLevelIncrease(text, effect, amount), worldPositionSource, Gain, Short));
    }

    public void ShowEffectLevelDecreased(Vector3 worldPositionSource, EffectType effect, int amount)
    {
        if (NamesAbilities) QueueOrStartFlyout(() => Sign(FlyoutType.BattleSystem, Of(effect), text => KalnLocalization.Flyouts.EffectLevelDecrease(text, effect, amount), worldPositionSource, Loss, Short));
    }

    public void ShowResource(ResourceType resourceType, int amount, Vector3 worldPositionSource) => Sign(
        FlyoutType.BattleSystem, RewardWidget.SignOf(resourceType), text => text.SetRawText($"{(amount > 0 ? "+" : "")}{KalnLocalization.Resources.FormatAmount(amount)}"), worldPositionSource, Armour, Short, OfRefusal, is2d: true);
    public void ShowPowerUpFlyout(TriggeredAbilityType powerUp, bool isOfUse, Vector3 worldPositionSource)
    {
        if (!NamesAbilities) return;
        Message(FlyoutType.BattleSystem, worldPositionSource, _cameraRendering3D, text =>
        {
            if (!isOfUse) text.Term = $"UI/{powerUp}_Flyout_NoUse";
            else if (Terms.Has($"UI/{powerUp}_Flyout")) KalnLocalization.Flyouts.PowerUp(powerUp, text);
            else text.Term = $"Abilities/{powerUp}_Name";
        });
    }

    public void ShowWalkingOnTileWithEffectFlyout(EffectType effectType, Vector3 worldPositionSource) =>
        Message(FlyoutType.BattleSystem, worldPositionSource, _cameraRendering3D, text => KalnLocalization.Flyouts.WalkingOnTileWithEffect(effectType, text));
    public void ShowGenericBattleMessage(Action<Localize> localizeAction, Vector3 worldPositionSource) =>
        Message(FlyoutType.BattleSystem, worldPositionSource, _cameraRendering3D, localizeAction);
    public void ShowGenericBattleMessage(Action<Localize> localizeAction, SceneObject source) => ShowGenericBattleMessage(localizeAction, source.Transform.Position);
    public void ShowGenericDebugBattleMessage(string text, Vector3 worldPositionSource) => ShowGenericBattleMessage(it => it.SetRawText(text), worldPositionSource);
    public void ShowTileFlyout(Action<Localize> localizeAction, Sprite sprite, Vector3 worldPositionSource) =>
        Sign(FlyoutType.BattleSystem, (sprite, Color.White), localizeAction, worldPositionSource, Hint, Long);
    public void ShowScore(Vector3 worldPosition, int score) => Sign(FlyoutType.BattleUser, Of("star", Armour), text => text.SetRawText($"Score: {score}"), worldPosition, Armour, Short, OfRefusal);

    private void User(string term, Vector3 at) => User(text => text.Term = $"UI/BattleFlyout_{term}", at);
    private void User(Action<Localize> write, Vector3 at) => Message(FlyoutType.BattleUser, at, _cameraRendering3D, write);
    private void Reach(Action<Localize> write, Vector3 at, bool forHudUi) => Sign(FlyoutType.BattleUser, Own(KalnVisuals.Configuration?.FlyoutVisuals.OutOfRange) ?? Of("aim", Hint), write, at, Hint, Long, OfRefusal, is2d: forHudUi);
    private void System(string sign, Action<Localize> write, Vector3 at, string color, float seconds = Short) =>
        Sign(FlyoutType.BattleSystem, sign == "" ? default : Of(sign, color), write, at, color, seconds);

    private void Scattered(string sign, Action<Localize> write, Vector3 at) =>
        Sign(FlyoutType.BattleSystem, Of(sign, Armour), write, at, Armour, Short, scattered: RandomizeBattleFlyoutPositionIfNecessary(at));

    private void Sign(FlyoutType type, (Sprite?, Color) sign, Action<Localize> write, Vector3 at, string color, float seconds, float size = 36, bool isPointing = false, Transform? owner = null, bool is2d = false,
        Vector3? scattered = null) =>
        Show(type, _freeSigns, () => LocalizedTextImageFlyout.Create(SceneObject), at, is2d ? null : _cameraRendering3D, seconds, flyout => flyout.ShowWords(sign, size, color, write, isPointing, owner), scattered);

    private static (Sprite?, Color)? Own(Sprite? sprite) => sprite == null ? null : (sprite, Color.White);
    private static (Sprite?, Color) Of(string sign, string color) => (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));

    /// <summary>As over the unit, where many effects share one sign.</summary>
    private static (Sprite?, Color) Of(EffectType effect) =>
        ((StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) ? KalnVisuals.UnitViewEffectSprite(ViewEffectType.GenericBuff)
            : StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect) ? KalnVisuals.UnitViewEffectSprite(ViewEffectType.GenericDebuff) : null) ?? KalnVisuals.UnitEffectSprite(effect), Color.White);

    private void Message(FlyoutType type, Vector3 at, Camera? camera, Action<Localize> localize) => Create(type, at, camera, Hint, Long, flyout => localize(flyout.Text));

    private void Create(FlyoutType type, Vector3 at, Camera? camera, string color, float seconds, Action<PoolableFlyout> initialise) =>
        Show(type, _free, Make, at, camera, seconds, flyout =>
        {
            (flyout.Label.Color, flyout.Label.FontSize) = (Engine.Views.Theme.Color(color), camera == null ? 66 : OfRefusal);
            initialise(flyout);
            // It has one line, and a narrow window cuts off whatever is longer.
            var (width, room) = (flyout.Label.PreferredSize.X, ((RectTransform)Transform).Rect.Width - 2 * Edge);
            if (width > room) flyout.Label.FontSize *= room / width;
        });

    /// <param name="scattered">Where it stands, if not over the point that it tells about.</param>
    private void Show<T>(FlyoutType type, Stack<T> spare, Func<T> make, Vector3 at, Camera? camera, float seconds, Action<T> initialise, Vector3? scattered = null) where T : PoolableFlyout
    {
        // The battle may be over by the time that a queued one has its turn, and so may the page that still calls.
        if (this == null || _activeFlyouts[(int)type] >= _maxFlyouts[(int)type] || camera is not null && camera == null) return;
        _activeFlyouts[(int)type]++;
        var flyout = spare.TryPop(out var free) && free != null ? free : make();
        flyout.OnFinished = () =>
        {
            _activeFlyouts[(int)type]--;
            _shown.Remove(flyout);
            spare.Push(flyout);
        };
        var parent = camera is null ? Transform : _overBoard;
        flyout.Transform.SetParent(parent, false);
        // A later bubble stands further off, and its tail passes behind the words of the earlier ones.
        flyout.Transform.SiblingIndex = flyout is LocalizedTextImageFlyout ? 0 : parent.ChildCount - 1;
        flyout.SceneObject.SetActive(true);
        initialise(flyout);
        // What is said without a camera is said of the battle's interface, whose units have another size.
        flyout.Show(camera is null ? at * (BattleShape.Unit / Get<Canvas>()!.ScaleFactor) : at, camera, seconds);
        if (type == FlyoutType.BattleUser && _shown.Exists(before => before.AnswersAgain(flyout)))
        {
            flyout.Dismiss();
            return;
        }
        (flyout as DamageHud)?.FitInto(_room);
        var unit = Display.Size.X / ((RectTransform)Transform).Rect.Width;
        if (scattered is { } place)
        {
            if (flyout.LooksForRoom || place != at) flyout.StandAt(_room.Near(flyout.Over(place), flyout.About, unit, Words));
        }
        else if (flyout.LooksForRoom)
        {
            flyout.StandAt(_room.Find(flyout.About, flyout.OnScreen.Size, unit, Words));
        }
        _shown.Add(flyout);
    }

    private PoolableFlyout Make()
    {
        var label = Shape.New<TextLabel>("Flyout", "number.center", SceneObject).Place(Align.LowerLeft, 0, 0);
        (label.Wrap, label.Alignment, label.OutlineWidth, label.FontSize) = (false, Align.MiddleCenter, 5, 66);
        (label.MaxSize, label.OutlineColor, label.RectTransform.Pivot) = (0, Engine.Views.Theme.Color("ink"), new(0.5f, 0));
        label.RectTransform.SizeDelta = new(700, 80);
        var flyout = label.SceneObject.Add<PoolableFlyout>();
        (flyout.Label, flyout.Text, flyout.Group) = (label, label.SceneObject.Add<Localize>(), label.SceneObject.Add<CanvasGroup>());
        return flyout;
    }

    private void QueueOrStartFlyout(Action show)
    {
        _queuedFlyouts.Enqueue(show);
        if (_queueRoutine is null or { Done: true }) _queueRoutine = Run(ShowQueueableFlyout());
    }

    private System.Collections.IEnumerator ShowQueueableFlyout()
    {
        while (_queuedFlyouts.TryDequeue(out var show))
        {
            show();
            yield return new WaitSeconds(BetweenQueued);
        }
    }

    private System.Collections.IEnumerator CheatOverride(Action onFinish)
    {
        yield return new WaitSeconds(1);
        for (var i = 0; i < 2; i++)
        {
            ShowGenericNonLocaMessage("CHEAT OVERRIDE", SceneObject);
            yield return new WaitSeconds(0.5f);
        }
        onFinish?.Invoke();
    }
}
