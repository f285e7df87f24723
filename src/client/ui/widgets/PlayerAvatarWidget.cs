/*
 * Shows a player's avatar in three nested layers: a widget with the marks, a pooled frame inside
 * it, and an effect inside the frame that draws the picture. Show hands the frame id and then the
 * avatar id down, and a layer is replaced only when its id differs from the one it holds. Config
 * and faction come from the two progressions given to Init, which therefore belongs before Show.
 * The static classes at the end register recipes that build the frames and effects in code.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A player's avatar in its frame, with the marks that its place needs.</summary>
public sealed partial class PlayerAvatarWidget : PoolableWidget
{
    public enum ArrowIndicatorDirection { Bottom = 0, Right = 1, Top = 2, Left = 3 }

    public sealed record AvatarArrow(ArrowIndicatorDirection Direction, SceneObject Arrow);

    /// <summary>The condition of avatars that players cannot earn, but only receive as a gift.</summary>
    private const string RewardedCondition = "rewarded";

    /// <summary>
    /// Build assigns these objects and labels, so nothing here can be used before it has run.
    /// </summary>
    internal SceneObject HeroLevelContainer = null!, CheatsContainer = null!, Highlight = null!, LockedIcon = null!, SelectedIcon = null!, GreenDotContainer = null!;
    internal TextLabel HeroLevel = null!, GreenDotAmount = null!;
    internal List<AvatarArrow> ArrowIndicator = null!;
    /// <summary>
    /// The locked colour tints only the picture; the edge of the frame gets the grey material but
    /// keeps its own colour.
    /// </summary>
    internal Color LockedColor = new(0.5f, 0.5f, 0.58f), UnlockedColor = Color.White;
    internal Material LockedMaterial = KalnVisuals.GetUIGreyScaleMaterial();
    internal RectTransform AvatarContainer = null!;
    internal HitArea Button = null!;
    /// <summary>
    /// Both progressions stay null until Init. Without them an avatar has no config, so it falls
    /// back to the plain effect without faction colours.
    /// </summary>
    private IPlayerProgression? _playerProgression;
    private IUnitProgression? _unitProgression;
    private PlayerAvatarFrame _currentFrame = null!;
    /// <summary>
    /// The ids of what is drawn now, compared to skip needless reloads. Null means nothing is
    /// loaded, while an empty avatar id is a loaded state of its own.
    /// </summary>
    private string _currentFrameId = null!, _currentAvatarId = null!;
    private Action<AvatarData>? _onPressed;
    private AvatarData _avatar;
    private bool _isOnlyFrame;
    private Func<ImprovementState>? _onUpdateGreenDot;

    public void Init(IPlayerProgression playerProgression, IUnitProgression unitProgression) => (_playerProgression, _unitProgression) = (playerProgression, unitProgression);

    /// <param name="unitId">The unit on a premium avatar; null or empty for other avatars.</param>
    public static string AvatarToolTipTitleTerm(string avatarId, string? unitId) => string.IsNullOrEmpty(unitId) ? $"Avatars/avatar_{avatarId}_ToolTip_Title" : "Avatars/avatar_premium_Name";
    public static string AvatarFrameNameTerm(string avatarFrameId) => $"Avatars/avatarFrame_{avatarFrameId}_Name";
    public static string AvatarFrameToolTipTitleTerm(string avatarFrameId) => $"Avatars/avatarFrame_{avatarFrameId}_ToolTip_Title";
    public static string AvatarFrameToolTipDescriptionTerm(string avatarFrameId) => $"Avatars/avatarFrame_{avatarFrameId}_ToolTip_Description";

    /// <param name="arrowIndicatorDirection">Null shows no arrow.</param>
    /// <param name="canCheatUnlock">For developers: whether to offer a button that unlocks the avatar.</param>
    /// <param name="isOnlyFrame">Whether the widget offers the frame instead of the avatar.</param>
    /// <param name="heroLevel">Null shows no level.</param>
    /// <param name="onUpdateGreenDot">Returns whether the avatar is new to the player.</param>
    public void Show(
        AvatarData avatar, bool isSelected = false, bool isLocked = false, Action<AvatarData>? onPressed = null, bool isTappable = false, ArrowIndicatorDirection? arrowIndicatorDirection = null,
        bool canCheatUnlock = false, bool isOnlyFrame = false, int? heroLevel = null, Func<ImprovementState>? onUpdateGreenDot = null)
    {
        // Comes before the ids are stored or read, so that the field, the frame and the picture
        // all use the ids as MakeValid leaves them.
        avatar.MakeValid();
        (_avatar, _onPressed, _isOnlyFrame) = (avatar, onPressed, isOnlyFrame);
        HeroLevelContainer.SetActive(heroLevel != null);
        // A null level becomes an empty text, so no number from an earlier Show remains.
        HeroLevel.Text = $"{heroLevel}";
        // The frame goes first: a new frame clears the remembered avatar id, which makes the next
        // call load the picture into it.
        ShowFrame(avatar.FrameId);
        ShowAvatarInFrame(avatar.AvatarId ?? "");
        // A null direction equals none of the four, so every arrow is switched off.
        foreach (var (direction, arrow) in ArrowIndicator) arrow.SetActive(direction == arrowIndicatorDirection);
        Highlight.SetActive(isSelected);
        // Show always clears this mark, so ChangeCurrent has to be called after Show.
        SelectedIcon.SetActive(false);
        _onUpdateGreenDot = onUpdateGreenDot;
        RefreshGreenDot();
        LockedIcon.SetActive(isLocked);
        // Needs the frame and its effect to exist already. It also runs for unlocked avatars,
        // because a frame kept from the previous Show may still be grey.
        _currentFrame.ChangeState(isLocked ? LockedColor : UnlockedColor, isLocked ? LockedMaterial : null);
        // A locked frame can be unlocked whatever its condition, but a locked avatar only if its
        // config says "rewarded". Without a config the comparison is false and no button appears.
        CheatsContainer.SetActive(isLocked && canCheatUnlock && (isOnlyFrame || _playerProgression?.GetAvatarConfig(avatar.AvatarId ?? "")?.condition == RewardedCondition));
        Button.SceneObject.SetActive(isTappable);
    }

    /// <summary>Updates the green dot, which disappears once the player has looked at what is new.</summary>
    public void RefreshGreenDot()
    {
        // No callback counts as no news, so the dot is hidden. The callback is asked again at each
        // refresh.
        var news = _onUpdateGreenDot?.Invoke() ?? ImprovementState.None;
        // Only the level decides whether the dot is visible; the amount just fills the label.
        GreenDotContainer.SetActive(news.Level != ImprovementState.None.Level);
        GreenDotAmount.Text = ImprovementWidget.PrettyAmount(news.amount);
    }

    /// <summary>The shown avatar with its frame.</summary>
    public AvatarData Avatar => _avatar;

    public void ChangeSelection(bool isSelected) => Highlight.SetActive(isSelected);

    /// <summary>Marks the player's current avatar.</summary>
    public void ChangeCurrent(bool isCurrent) => SelectedIcon.SetActive(isCurrent);

    public void HandleOnPressed() => _onPressed?.Invoke(_avatar);

    /// <summary>
    /// Changes the local progression and then resets by hand what Show derived from isLocked, so
    /// the caller need not call Show again.
    /// </summary>
    public void CheatUnlock()
    {
        if (_isOnlyFrame) _playerProgression?.UnlockPlayerAvatarFrameLocally(_avatar.FrameId!);
        else _playerProgression?.UnlockPlayerAvatarLocally(_avatar.AvatarId ?? "");
        LockedIcon.SetActive(false);
        _currentFrame.ChangeState(UnlockedColor, null);
        CheatsContainer.SetActive(false);
    }

    public override void ReturnToPool()
    {
        // The frame belongs to its own pool and goes back separately. The ids are cleared with it:
        // if the old frame id stayed, the next Show with that id would skip fetching a frame and
        // find none. A widget that was never shown has no frame to return.
        if (_currentFrame != null) _currentFrame.ReturnToPool();
        (_currentFrame, _currentFrameId, _currentAvatarId) = (null!, null!, null!);
        base.ReturnToPool();
    }

    protected override void Build()
    {
        // The marks scale with the widget's width: at 100 the lock is 50 wide, the check 42 and
        // the level plate 46 by 42. The badge and the unlock button have fixed sizes.
        var size = RectTransform.SizeDelta.X;
        AvatarContainer = Shape.New<RectTransform>("Avatar", "", this).Stretch();
        Highlight = Shape.New<Image>("Highlight", "frame.highlight", this).Stretch(-7, -7, -7, -7).SceneObject;
        LockedIcon = Mark("lock", "text", Align.MiddleCenter, 0, 0, size * 0.5f);
        SelectedIcon = Mark("check", "green+25", Align.LowerRight, 8, -8, size * 0.42f);
        var level = Panel("plate", this, Align.LowerCenter, 0, -size * 0.16f, size * 0.46f, size * 0.42f);
        (HeroLevelContainer, HeroLevel) = (level.SceneObject, Text("", "number.center", level, Align.MiddleCenter, 0, 0, size * 0.4f, size * 0.36f, Align.MiddleCenter));
        // Each arrow sits at the edge it is named after and is shifted outwards by 0.45 of the
        // size. The sign is used unturned on the right, so the angles turn the others: 90 for the
        // top, 180 for the left, -90 for the bottom.
        ArrowIndicator =
        [
            new(ArrowIndicatorDirection.Bottom, Arrow(Align.LowerCenter, 0, -1, -90)), new(ArrowIndicatorDirection.Right, Arrow(Align.MiddleRight, 1, 0, 0)),
            new(ArrowIndicatorDirection.Top, Arrow(Align.UpperCenter, 0, 1, 90)), new(ArrowIndicatorDirection.Left, Arrow(Align.MiddleLeft, -1, 0, 180)),
        ];
        var dot = Panel("badge", this, Align.UpperRight, 14, 14, 44, 44);
        (GreenDotContainer, GreenDotAmount) = (dot.SceneObject, Text("", "caption.center", dot, Align.MiddleCenter, 0, 0, 40, 36, Align.MiddleCenter));
        GreenDotAmount.Color = Theme.Color("white");
        Button = Shape.New<HitArea>("Touch", "", this).Stretch();
        // Added once here. The handler reads the callback when pressed, so Show only has to
        // replace the field and handlers do not pile up on reuse.
        Button.SceneObject.Add<Button>().Clicked.Add(HandleOnPressed);
        // Made after the hit area that covers the whole widget, so that it lies on top and
        // receives its own presses.
        CheatsContainer = CheatButton(this, Align.LowerCenter, -28, CheatUnlock).SceneObject;

        SceneObject Arrow(Align edge, int x, int y, float degrees)
        {
            var arrow = Mark("right", "gold", edge, x * size * 0.45f, y * size * 0.45f, size * 0.5f);
            // Turns both children, the rim and the coloured sign, by the same angle so that they
            // stay aligned; the mark itself is not turned.
            foreach (var part in arrow.Transform) part.LocalAngles = new(0, 0, degrees);
            return arrow;
        }

        SceneObject Mark(string sign, string color, Align corner, float x, float y, float width)
        {
            // A dark rim sets the mark off from any avatar.
            var mark = At(Shape.New<RectTransform>(sign, "", this), corner, x, y, width, width);
            // Drawn first and 18% larger: for a width of 50 the rim is 59, which leaves 4.5
            // visible on each side.
            Sign(sign, "ink", mark, Align.MiddleCenter, 0, 0, width * 1.18f);
            Sign(sign, color, mark, Align.MiddleCenter, 0, 0, width);
            return mark.SceneObject;
        }
    }

    /// <summary>For developers: a button that unlocks an avatar, a frame or the like.</summary>
    internal static Button CheatButton(Component parent, Align edge, float y, Action unlock)
    {
        var button = At(Shape.New<Button>("Unlock", "button.more", parent), edge, 0, y, 50, 50);
        Sign("open", "white", button, Align.MiddleCenter, 0, 0, 32);
        button.Clicked.Add(unlock);
        return button;
    }

    /// <summary>
    /// Returns the old frame to its pool before taking another. Forgetting the avatar id matters
    /// even when the avatar stays the same, because the new frame does not show it yet.
    /// </summary>
    private void ShowFrame(string? frameId)
    {
        if (frameId == _currentFrameId) return;
        if (_currentFrame != null) _currentFrame.ReturnToPool();
        (_currentFrameId, _currentAvatarId) = (frameId!, null!);
        _currentFrame = WidgetPool.GetInstance(GuiId.AvatarWidget, KalnVisuals.GetFrame(frameId), AvatarContainer);
    }

    private void ShowAvatarInFrame(string avatarId)
    {
        // The config is not read again for the same avatar in the same frame; a changed config
        // shows only after one of the ids changes.
        if (avatarId == _currentAvatarId) return;
        _currentAvatarId = avatarId;
        var config = _playerProgression?.GetAvatarConfig(avatarId);
        // The config's value is used as a unit id, and that unit's faction names the colours. An
        // avatar without a value passes null.
        _currentFrame.LoadAvatar(avatarId, config?.effect ?? "", string.IsNullOrEmpty(config?.value) ? null : _unitProgression?.GetPropertiesForUnit(config.value)?.FactionId);
    }
}

/// <summary>The frame of an avatar. It contains the effect that draws the avatar.</summary>
public sealed partial class PlayerAvatarFrame : PoolableWidget, IIndexedWidget
{
    [Setting] internal RectTransform AvatarContainer = null!;
    [Setting] internal Image Edge = null!;
    [Setting] private int _index;
    private APlayerAvatarEffect? _avatarEffect;
    /// <summary>
    /// Null means no effect is loaded, whereas an empty id stands for the plain effect.
    /// </summary>
    private string _currentAvatarEffectId = null!;
    private IFeatureUnlocker? _featureUnlocker;

    /// <summary>The index of the frame among all frames.</summary>
    public int Index => _index;
    public void SetIndex(int index) => _index = index;
    public void Init(IFeatureUnlocker featureUnlocker) => _featureUnlocker = featureUnlocker;

    /// <param name="effect">The effect that draws the avatar. Before the game may download more, the plain effect is used.</param>
    /// <param name="colorPreset">The name of the effect's colours.</param>
    public void LoadAvatar(string avatarId, string effect, string? colorPreset)
    {
        // A missing unlocker counts like one that refuses, because null is not true either.
        if (_featureUnlocker?.CanDownloadDLC() != true) effect = "";
        // On the first call the held id is null, which differs even from the empty id, but there
        // is no effect to unload yet. With an unchanged effect the existing clone is kept and only
        // gets another picture.
        if (effect != _currentAvatarEffectId) UnloadEffect();
        if (_avatarEffect == null) _avatarEffect = Clone(KalnVisuals.PlayerAvatarEffect(effect), AvatarContainer);
        // Set only now, because UnloadEffect clears it.
        _currentAvatarEffectId = effect;
        _avatarEffect.LoadAvatar(avatarId, colorPreset);
    }

    public void ChangeState(Color color, Material? material)
    {
        if (_avatarEffect != null) _avatarEffect.ChangeState(color, material);
        // Some frames have no edge that could turn grey.
        if (Edge == null) return;
        // The crest lies under the edge, so it turns grey too. Inactive images are included so
        // that they have the right material if shown later. A null material takes the grey away
        // again.
        foreach (var part in Edge.GetInChildren<Image>(inactive: true)) part.Material = material;
    }

    public override void ReturnToPool()
    {
        // A pooled frame keeps no effect or picture, so its next user starts with a fresh clone.
        UnloadEffect();
        base.ReturnToPool();
    }

    private void UnloadEffect()
    {
        if (_avatarEffect != null)
        {
            // Has to come before the object is destroyed: the plain effect does not unload itself
            // on destruction, so its picture would otherwise not be released here.
            _avatarEffect.Unload();
            DestroyNow(_avatarEffect.SceneObject);
        }
        (_avatarEffect, _currentAvatarEffectId) = (null!, null!);
    }
}

/// <summary>Base class for the effects that draw an avatar.</summary>
public abstract class APlayerAvatarEffect : Behaviour
{
    /// <summary>
    /// The bodies are empty, so an effect overrides only what it needs. One instance can get
    /// LoadAvatar several times, and the frame calls Unload before destroying it. A null material
    /// means the normal, unlocked look.
    /// </summary>
    public virtual void ChangeState(Color color, Material? material) { }
    public virtual void Hide() { }
    public virtual void LoadAvatar(string avatarId, string? colorPresetId) { }
    public virtual void ShowDefaultAvatar() { }
    public virtual void Unload() { }
}

/// <summary>Draws an avatar without any additions.</summary>
public sealed class PlayerAvatarEffect : APlayerAvatarEffect
{
    [Setting] internal ImageFromAssetBundle portrait = null!;

    public override void LoadAvatar(string avatarId, string? colorPresetId)
    {
        if (string.IsNullOrEmpty(avatarId)) ShowDefaultAvatar();
        else portrait.Show(NamingConventions.Avatar.PlayerAvatar(avatarId));
    }

    public override void ChangeState(Color color, Material? material) => (portrait.Color, portrait.Material) = (color, material);
    public override void Hide() => portrait.Hide();
    /// <summary>
    /// This effect has no default picture; an empty avatar id simply hides the portrait.
    /// </summary>
    public override void ShowDefaultAvatar() => Hide();
    public override void Unload() => portrait.Unload();
}

/// <summary>Draws an avatar that glows in the colour of its faction, with a light that runs over it.</summary>
public sealed class PlayerAvatarPremiumEffect : APlayerAvatarEffect
{
    /// <summary>
    /// The picture is drawn twice with the same sprite: the second image carries the running light,
    /// and the two glows lie behind.
    /// </summary>
    [Setting] internal Image portrait = null!, portrait2 = null!, _outerGlow = null!, _outerGlowSoft = null!;
    [Setting] internal Material _highlightMaterial = null!;
    /// <summary>
    /// Made when the avatar is first shown unlocked and then reused, so that this instance does not
    /// work on the shared material.
    /// </summary>
    private Material? _highlightMaterialCopy;
    private string? _assetBundleGroup;

    public override void LoadAvatar(string avatarId, string? colorPresetId)
    {
        // Must come before a new group name is assigned; otherwise the name of the previous group
        // would be lost and its picture could no longer be unloaded.
        Unload();
        var picture = string.IsNullOrEmpty(avatarId) ? null : NamingConventions.Avatar.PlayerAvatar(avatarId);
        _assetBundleGroup = NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(nameof(PlayerAvatarPremiumEffect));
        // No available bundle, or no sprite in it, leads to the default look instead of an error.
        if (!KalnAssets.IsAssetBundleAvailable(picture) || KalnAssets.LoadAsset<Sprite>(picture, _assetBundleGroup) is not { } sprite)
        {
            ShowDefaultAvatar();
            return;
        }
        portrait.Sprite = portrait2.Sprite = sprite;
        // The glows scale the alpha of the preset instead of replacing it: an alpha of 0.8 gives
        // 0.36 for the near glow and 0.2 for the soft one.
        var glow = KalnVisuals.PlayerAvatarColorPreset(colorPresetId).PremiumGlow;
        (_outerGlow.Color, _outerGlowSoft.Color) = (glow.WithAlpha(glow.A * 0.45f), glow.WithAlpha(glow.A * 0.25f));
    }

    public override void ChangeState(Color color, Material? material)
    {
        portrait.Color = portrait2.Color = color;
        portrait.Material = material;
        // While locked, both images share the grey material, which stops the running light. Once
        // the material is null, the second image gets the light back.
        portrait2.Material = material ?? (_highlightMaterialCopy ??= Clone(_highlightMaterial));
    }

    public override void Hide() => ShowDefaultAvatar();
    /// <summary>
    /// Swaps in a transparent sprite and leaves the images active, so a later LoadAvatar only has
    /// to set the sprite.
    /// </summary>
    public override void ShowDefaultAvatar() => portrait.Sprite = portrait2.Sprite = KalnVisuals.Configuration?.TransparentPixel;
    public override void Unload() => KalnAssets.UnloadAssetBundleGroup(_assetBundleGroup ?? "");
    /// <summary>
    /// Covers destruction that does not go through the frame. After UnloadEffect it unloads the
    /// same group a second time.
    /// </summary>
    protected override void OnDestroyed() => Unload();
}

/// <summary>Builds the frames, which differ in the colour of their edge. Rare frames also have a crest.</summary>
internal static class PlayerAvatarFrameView
{
    /// <summary>
    /// Registration and lookup share this prefix; the gold frame, for example, has the key
    /// "avatarFrame:frameGold".
    /// </summary>
    private const string Family = "avatarFrame:";
    /// <summary>
    /// The crest's size as a share of the edge. At 0.3 its anchors run from 0.35 to 0.65 across and
    /// from 0.814 to 1.114 upwards, so 62% of its height lies inside the edge and 38% above it.
    /// </summary>
    private const float CrestShare = 0.3f;

    /// <summary>The frames, in the order in which players see them.</summary>
    private static readonly (string Id, string Style, string Crest, string Color)[] _frames =
    [
        (AvatarData.DEFAULT_FRAME, "frame", "", ""), ("frameBlue", "frame.own", "", ""), ("frameCyan", "frame.cyan", "", ""), ("frameViolet", "frame.epic", "diamond", "epic+30"),
        ("frameGold", "frame.highlight", "star", "gold"), ("frameLegend", "frame.legendary", "crown", "legendary"), ("frameGreen", "frame.green", "people", "green+20"),
        ("frameRed", "frame.enemy", "sword", "enemy+30"), ("frameStar", "frame.highlight", "sun", "gold"),
    ];

    /// <summary>
    /// Has to stay below the table, since static initializers run in the order of the text. The
    /// first entry doubles as the fallback in Template.
    /// </summary>
    public static IReadOnlyList<string> Ids { get; } = [.. _frames.Select(frame => frame.Id)];

    /// <summary>
    /// Runs before the first use of the class, so the recipes are registered when Template loads
    /// one. Find returns an entry of nulls for an id outside the table, which is why Template
    /// replaces unknown ids beforehand.
    /// </summary>
    static PlayerAvatarFrameView() => Recipes.Family(Family, id => Make(Array.Find(_frames, frame => frame.Id == id)));

    /// <summary>An unknown frame gets the plain look.</summary>
    public static PlayerAvatarFrame Template(string frameId) => BuiltIn.Load<PlayerAvatarFrame>(Family + (Ids.Contains(frameId) ? frameId : Ids[0]))!;

    private static PlayerAvatarFrame Make((string Id, string Style, string Crest, string Color) look)
    {
        var it = AvatarViews.New<PlayerAvatarFrame>();
        it.AvatarContainer = Shape.New<RectTransform>("Picture", "", it).Stretch();
        it.Edge = Shape.New<Image>("Edge", look.Style, it).Stretch(-4, -4, -4, -4);
        // Pictures and edges ignore touches, so that presses reach the widget's hit area.
        it.Edge.RaycastTarget = false;
        if (look.Crest == "") return it;
        // The anchors let the crest grow with the avatar.
        var place = Shape.New<RectTransform>("Crest", "", it.Edge).Stretch();
        (place.AnchorMin, place.AnchorMax) = (new(0.5f - CrestShare / 2, 1 - CrestShare * 0.62f), new(0.5f + CrestShare / 2, 1 + CrestShare * 0.38f));
        // The dark copy comes first and reaches 4 further on each side, which leaves a rim around
        // the coloured one.
        foreach (var (ink, beyond) in (ReadOnlySpan<(string, float)>)[("ink", 4), (look.Color, 0)])
        {
            var sign = Shape.New<Image>(look.Crest, "icon", place).Stretch(-beyond, -beyond, -beyond, -beyond);
            (sign.Sprite, sign.Color, sign.RaycastTarget) = (Theme.Icon(look.Crest), Theme.Color(ink), false);
        }
        return it;
    }
}

/// <summary>What draws the pictures of players, to be copied.</summary>
internal static class AvatarViews
{
    public const string Plain = "avatar", Premium = "avatar:premium";

    [Recipe("", Plain)]
    public static PlayerAvatarEffect MakePlain()
    {
        var it = New<PlayerAvatarEffect>();
        it.portrait = Picture("Portrait", it).SceneObject.Add<ImageFromAssetBundle>();
        return it;
    }

    [Recipe("", Premium)]
    public static PlayerAvatarPremiumEffect MakePremium()
    {
        var it = New<PlayerAvatarPremiumEffect>();
        // Built from back to front: the soft glow reaching 16 beyond the avatar, the nearer glow
        // reaching 8, then the two pictures.
        it._outerGlowSoft = Glow("GlowSoft", 16);
        it._outerGlow = Glow("Glow", 8);
        (it.portrait, it.portrait2) = (Picture("Portrait", it), Picture("Shine", it));
        // The template refers to the shared material; a clone makes its own copy in ChangeState.
        it._highlightMaterial = Art.Materials.Sheen;
        return it;

        Image Glow(string name, float beyond)
        {
            var glow = Shape.New<Image>(name, "glow.pale", it).Stretch(-beyond, -beyond, -beyond, -beyond);
            glow.RaycastTarget = false;
            return glow;
        }
    }

    /// <summary>
    /// Stretching lets a copy fill whatever container it is cloned into, so the templates need no
    /// size of their own.
    /// </summary>
    public static T New<T>() where T : Component => new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>().Stretch();

    private static Image Picture(string name, Component it)
    {
        var picture = Shape.New<Image>(name, "icon", it).Stretch();
        picture.RaycastTarget = false;
        return picture;
    }
}
