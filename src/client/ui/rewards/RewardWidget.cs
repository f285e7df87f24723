using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The tile of a reward with its amount and the reason for which it is given. A tap explains it.</summary>
public sealed partial class RewardWidget : PoolableWidget
{
    private const int MostStars = 3;
    private const float MarkShare = 0.34f, FrameShare = 0.88f, FramedShare = 0.72f, Edge = 5, LeastNamed = 90, LongestInOneLine = 1.25f, NoteTop = 2, StarShare = 0.15f, AboveName = 1.15f, LeastAboveName = 0.52f;
    internal const float AboveForNote = 32;

    private static readonly Color _outline = new(0.42f, 0.50f, 0.70f);

    private IReward? _currentReward;
    private Image _frame = null!, _light = null!, _picture = null!;
    private TextLabel _amount = null!;
    private bool _isFace, _isPrecious, _isGrey;

    // Parts that are only made when they are needed, as most tiles have none of them.
    private Image? _kind, _source, _sourceSign, _chosen;
    private RectTransform? _condition, _done, _stars;

    /// <summary>The probability of the reward, or its multiplier.</summary>
    private TextLabel? _note;
    private TextLabel? _name, _open;
    private RectProgressBar? _shards;

    /// <summary>The number of shards to which the bar is animated when the tile is fully visible.</summary>
    private int? _shardsNow;
    private ImprovementWidget? _improvement;
    private ResourceWidget? _price;

    /// <summary>Whether the reward can have a name on its tile. Shards have a progress bar at that place.</summary>
    internal static bool IsNameable(Reward? reward) => reward?.ResourceCategory != ResourceCategory.Shards;

    /// <summary>Called on a tap; null to explain the reward.</summary>
    internal Action? OnTap { get; set; }

    private float Width => RectTransform.SizeDelta.X;

    public void Show(Reward reward, Options options, LootSource lootSource = LootSource.Chest) =>
        Show(new PossibleReward { Reward = reward, Source = lootSource, MinAmount = reward.Amount, MaxAmount = reward.Amount }, options);

    public void Show(PossibleReward reward, Options options)
    {
        _currentReward = reward;
        var source = reward.HasProbability && reward.Source == LootSource.Base ? LootSource.Chance : reward.Source;
        var isUnsure = options.SaysChance && source == LootSource.Chance;
        Fill(reward.Reward, isUnsure ? LootSource.Base : source, options);
        if (isUnsure) ShowMaybe();
        // A reward with a condition can still depend on chance. Both are shown, each at its own place.
        else if (reward.HasProbability && IsEarned(source))
        {
            if (source <= LootSource.Star3) Mark("dice", "gold");
            else ShowMaybe();
        }
        else if (MayStayAway(reward) && options.ProbabilityVisibility != Options.ProbabilityVisibilityOptions.AlwaysProbability) ShowMaybe();
        ShowImprovement(reward.Reward, isWon: false, options);
        if (options.AmountVisibility != Options.AmountVisibilityOptions.NeverShowAmount && reward.Cost == null && reward.MinAmount < reward.MaxAmount)
            KalnLocalization.Ui.PossibleRewardAmount(Localized(_amount), reward.MinAmount, reward.MaxAmount);
        if (reward.HasProbability && options.ProbabilityVisibility == Options.ProbabilityVisibilityOptions.AlwaysProbability)
            KalnLocalization.Ui.Probability(Localized(_note ??= BuildNote()), reward.Probability);
        if (reward.Cost != null) ShowCost(reward.Cost, options);
        ShowEvent(reward.AdditionalLootSourceData);
        GreyOut(options);
    }

    /// <summary>Whether the reward is uncertain and no other icon shows it.</summary>
    private static bool MayStayAway(PossibleReward reward) => reward is { HasProbability: true, Probability: < 100, Source: not (LootSource.Base or LootSource.Chance) } && !IsEarned(reward.Source);

    private static bool IsEarned(LootSource source) => source is >= LootSource.Star1 and <= LootSource.Star3 or LootSource.LightningVictory
        or >= LootSource.SurvivalMedalBronze and <= LootSource.SurvivalRarityLegendary or >= LootSource.CampaignEventMedalBronze and <= LootSource.CampaignEventMedalGold;

    public void Show(LootReward reward, Options options)
    {
        _currentReward = reward;
        // A reward that was won does not depend on chance any more.
        Fill(reward.Reward, reward.Source == LootSource.Chance ? LootSource.Base : reward.Source, options);
        ShowImprovement(reward.Reward, isWon: true, options);
        ShowEvent(reward.AdditionalLootSourceData);
        GreyOut(options);
    }

    /// <summary>Shows a chest that is opened when it is reached. A tap shows its possible contents.</summary>
    public void Show(ChestId chest, Options options)
    {
        _currentReward = default;
        Fill(null, LootSource.Chest, options);
        ShowImprovement(null, isWon: false, options);
        _picture.ShowChestImage(Player?.productsProgression.GetChestType(chest), isOpen: options.ShowGreyedOut);
        GreyOut(options);
        OnTap = () => ViewCommandExecutor.ShowGenericChestContentPopup(chest);
    }

    /// <summary>Shows the reward of a step, which may be a chest.</summary>
    public void Show(IPossibleChestOrDroptableReward? reward, Options options)
    {
        if (reward is PossibleChestReward chest) Show(chest.ChestId, options);
        else if (reward is PossibleDropTableReward { PossibleReward: var possible }) Show(possible, options);
    }

    /// <summary>Lets a new reward pop up. A light runs over precious ones.</summary>
    /// <param name="after">The delay in seconds.</param>
    public void Arrive(float after, float from = 1.6f)
    {
        this.Pop(after, from);
        OnFullyVisible(after + Motion.Slow);
    }

    /// <summary>Called when the tile has arrived at its place.</summary>
    public void OnFullyVisible(float after = 0)
    {
        if (_isPrecious) UiEffectsSheen.Over(_picture, after);
        if (_shardsNow is { } amount) _shards!.AnimateToValue(amount, delay: after);
        _shardsNow = null;
    }

    /// <summary>Replaces the reward's picture until the tile is filled again.</summary>
    internal void ShowPicture(Sprite picture) => _picture.Sprite = picture;

    /// <summary>Replaces the icon of the price. Does nothing for a reward without one.</summary>
    public void OverrideCostResourceSprite(Sprite picture) => _price?.ShowPicture(picture);

    /// <summary>Writes a text above the picture. It needs the space of <see cref="AboveForNote"/>.</summary>
    internal void ShowNote(Action<Localize> write)
    {
        write(Localized(_note ??= BuildNote()));
        _note.RectTransform.AnchoredPosition = new(0, AboveForNote);
    }

    /// <summary>Writes a text in place of the amount.</summary>
    internal void ShowText(string text, Color? color = null)
    {
        MakeRoomForAmount(text.Contains('/'));
        _amount.Say(text).Color = color ?? Theme.Color("text");
        CentrePicture();
    }

    public override void ReturnToPool()
    {
        OnTap = null;
        ReturnParts();
        base.ReturnToPool();
    }

    /// <summary>Shows the rarity for which the reward was given.</summary>
    public void ShowSurvivalSource(Rarity rarity)
    {
        if (KalnVisuals.WaveRaritySprite(rarity) is { } own) ShowSurvivalSource(own);
        else Mark("up", $"{rarity}".ToLowerInvariant());
    }

    public void ShowSurvivalSource(Medal medal)
    {
        if (KalnVisuals.MedalSprite(medal) is { } own) ShowSurvivalSource(own);
        else Mark("medal", ColorOf(medal));
    }

    /// <summary>The icon of a medal, where there is no reward tile for it.</summary>
    internal static (Sprite? Sprite, Color Color) SignOf(Medal medal) => KalnVisuals.MedalSprite(medal) is { } own ? (own, Color.White) : (Theme.Icon("medal"), Theme.Color(ColorOf(medal)));
    public static string ColorOf(Medal medal) => medal switch { Medal.Bronze => "goldLow-20", Medal.Silver => "text-20", Medal.Gold => "gold", _ => "cyan" };
    public void ShowCampaignEventMedal(Medal medal) => ShowSurvivalSource(medal);

    /// <summary>Shows a picture of what the reward was given for.</summary>
    public void ShowSurvivalSource(Sprite? picture)
    {
        Mark("gift", "text");
        _sourceSign!.Sprite = picture;
    }

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _frame = Shape.New<Image>("Frame", "tile", this).Stretch();
        _light = Shape.New<Image>("Light", "", this).Stretch(6, 6, 6, 6);
        (_light.Sprite, _light.KeepAspect) = (SoftArt.Get("spot"), false);
        _picture = Picture(null, this, Align.MiddleCenter, 0, 0, width * 0.8f, MathF.Min(width, height) * 0.8f);
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 10, width * 0.28f, Align.MiddleCenter).Rim();
        foreach (var graphic in GetInChildren<Graphic>(inactive: true)) graphic.RaycastTarget = graphic == _frame;
        SceneObject.Add<Button>().Clicked.Add(() =>
        {
            if (OnTap != null) OnTap();
            else HandleOnTapped(SceneObject);
        });
        this.TellAtRest(() => HandleOnTapped(SceneObject), opensByTap: true);
    }

    private void Fill(Reward? reward, LootSource source, Options options)
    {
        foreach (var part in (ReadOnlySpan<Component?>)[_kind, _source, _condition, _done, _chosen, _name, _open])
            if (part != null) part.SceneObject.SetActive(false);
        if (_note != null) _note.Say("").RectTransform.AnchoredPosition = new(0, NoteTop);
        ReturnParts();

        var look = reward == null ? default : RewardKinds.Of(reward).Look(reward, Player);
        if (options.Rarity is { } promised) look = look with { Rarity = promised };
        if (options.FactionId is { } faction && reward!.TryGetResourceType(out var money) && money is ResourceType.hreCurrency or ResourceType.legendaryEventCurrency)
            look = look with { Emblem = KalnVisuals.FactionSprite(faction) };
        var rarity = $"{look.Rarity}".ToLowerInvariant();
        _frame.Style(rarity == "" ? "tile" : $"tile.{rarity}");
        _light.Color = rarity == "" ? Color.Clear : Theme.Color($"{rarity}+20/60");
        // A face fills the tile.
        (_isFace, _isPrecious) = (look.IsFace, look.Rarity >= Rarity.Epic);
        var room = MathF.Min(Width, RectTransform.SizeDelta.Y);
        _picture.RectTransform.SizeDelta = new(_isFace ? room - Edge * 2 : room * 0.8f);
        (_picture.Sprite, _picture.Color, _picture.Material) = (look.Picture, look.Color ?? Color.White, options.CustomIconMaterial?.Material);
        if (look.SignPicture is { } sign) ShowKind(sign);
        if (look.IsOpen) ShowOpen();
        ShowAmount(reward, (reward?.Amount ?? 0) * Math.Max(1, look.Each), options);
        CentrePicture();
        if (reward != null && Width >= LeastNamed && RewardKinds.Of(reward) is var kind && (kind.IsNamedOnTile || options.SaysName || reward.IsResourceReward(ResourceType.scorePoints)))
            // For these resources the name is shortened, as the tile's colour shows the rarity and the full name would cover the picture.
            ShowName(reward.IsAbilityToken() ? new("UI/RewardTile_AbilityToken", ("AMOUNT", reward.Amount)) : reward.IsHeroAscensionOrb() ? new("Loot/orb") : kind.Title(reward, Player));
        ShowShards(reward, options);
        ShowHeroStars(reward);
        ShowSource(source);
        ShowDraft(reward is { Type: RewardType.DropTable } && Player?.LootProgression.GetDropTableType(reward.Id!) == DropTableType.Draft, options);
        if (options.ShowCheckmark) (_done ??= BuildDone()).SceneObject.SetActive(true);
        if (options.ShowGreyedOut) Grey();
        ShowAvatar(reward, _picture, this);
    }

    /// <summary>
    /// Shows pictures and frames of the profile as they look there: some pictures show a hero whose normal picture the player already has, and frames differ only by their edge. A frame surrounds a unit, so that it is recognised as one.
    /// </summary>
    internal static void ShowAvatar(Reward? reward, Image picture, PoolableWidget owner)
    {
        if (reward?.Type is not (RewardType.Avatar or RewardType.AvatarFrame)) return;
        var isFrame = reward.Type == RewardType.AvatarFrame;
        var size = picture.RectTransform.SizeDelta.X * FrameShare;
        picture.RectTransform.SizeDelta *= FramedShare;
        (picture.Sprite, picture.Color) = isFrame ? (Theme.Icon("person"), Theme.Color("ink/70")) : (picture.Sprite, Color.Clear);
        var avatar = owner.WidgetPool.GetTrackedInstance(owner, owner.GuiId, owner.WidgetPool.GetTemplate<PlayerAvatarWidget>(size, size), picture.Transform);
        At(avatar, Align.MiddleCenter, 0, 0, size, size).Show(isFrame ? new(null, reward.Id) : new(reward.Id, AvatarData.DEFAULT_FRAME));
    }

    /// <summary>Two numbers in one line need the whole width.</summary>
    private void MakeRoomForAmount(bool hasTwo) => _amount.RectTransform.SizeDelta = hasTwo ? new(Width - 4, Width * 0.36f) : new(Width - 10, Width * 0.28f);

    private void ShowAmount(Reward? reward, int amount, Options options)
    {
        MakeRoomForAmount(false);
        var isHidden = reward == null || options.AmountVisibility switch
        {
            Options.AmountVisibilityOptions.NeverShowAmount => true,
            Options.AmountVisibilityOptions.AlwaysShowAmount or Options.AmountVisibilityOptions.ShowAsVariableAmount => false,
            _ => RewardKinds.Of(reward).IsSingle || amount <= 1 && reward.Type != RewardType.Resource,
        };
        _amount.Color = Theme.Color("text");
        if (isHidden) _amount.Say("");
        else SayAmount(reward!.Type, amount, options);
    }

    private void SayAmount(RewardType type, int amount, Options options) => _amount.Say(
        options.AmountVisibility switch
        {
            Options.AmountVisibilityOptions.AlwaysShowAmount when type != RewardType.Resource => "UI/ForcedRewardAmount",
            Options.AmountVisibilityOptions.ShowAsVariableAmount => "UI/VariableRewardAmount_Item",
            _ => $"UI/RewardAmount_{type}",
        },
        ("REWARD_AMOUNT", Numbers.Write(amount)));

    /// <summary>Moves the picture up for the amount, or to the middle when there is none. Faces stand on the lower edge. Above a name there is little room, but behind it nobody would know the picture.</summary>
    private void CentrePicture()
    {
        var (picture, height) = (_picture.RectTransform, RectTransform.SizeDelta.Y);
        var up = _isFace ? (picture.SizeDelta.Y - height) / 2 + Edge : _amount.Text == "" ? 0 : Width * 0.08f;
        if (!_isFace && _name is { SceneObject.ActiveSelf: true, RectTransform: var words })
        {
            var room = height - words.AnchoredPosition.Y - MathF.Min(_name.PreferredSize.Y, words.SizeDelta.Y);
            picture.SizeDelta = new(MathF.Min(picture.SizeDelta.X, MathF.Max(room * AboveName, height * LeastAboveName)));
            up = (height - picture.SizeDelta.Y) / 2 + Edge;
        }
        picture.AnchoredPosition = new(0, up);
    }

    /// <summary>Whether a hero needs this resource and has everything else for its next step.</summary>
    private static bool IsEnough(UserProgression player, ResourceCategory category, string id)
    {
        var units = player.UnitProgression.GetUnitsWhichNeedResource(category, id, onlyIncludeIfAllOtherRequirementsAreMet: true);
        var isEnough = units.Exists(unit => category.IsHeroAscensionOrb() ? unit.IsPendingEvolveOrAscent() : IsReady(unit, isPrimary: true) || IsReady(unit, isPrimary: false));
        units.ReturnToPool();
        return isEnough;

        bool IsReady(IUnitModel unit, bool isPrimary) =>
            unit.CanAbilityBeUpgraded(isPrimary) == OperationRequirements.Ready && unit.AbilityUpgradeCosts(isPrimary).Resources.Exists(cost => cost.Category == category && cost.Id == id);
    }

    /// <summary>Shows a dot when the reward can improve a hero at once. Upgrades show it when the player has them, items already before that.</summary>
    private void ShowImprovement(Reward? reward, bool isWon, Options options)
    {
        if (_improvement != null)
        {
            _improvement.OnUpdateGreenDot = null;
            _improvement.Hide();
        }
        if (options.HideGreenDot || options.ShowGreyedOut || options.ShowCheckmark || Player is not { } player || GetImprovement(reward, isWon, options.AllowRedDot || options.ShowGreenWish, player) is not { } found) return;
        var state = options.ShowGreenWish ? () => found().ConvertRedToNone() : found;
        _improvement = ImprovementWidget.SetUp(this, state, showNumber: false).AsWish();
        // The state is set directly: the screen at the end of a battle still belongs to the battle, where dots are not updated by themselves.
        _improvement.SetState(state());
        // The dot moves down when stars stand at the upper edge.
        At((RectTransform)_improvement.Transform, Align.UpperRight, 10, _condition != null && _condition.SceneObject.ActiveSelf ? -Width * 0.15f : 10, 48, 48);
    }

    /// <returns>Null for rewards that never improve a hero by themselves.</returns>
    internal static Func<ImprovementState>? GetImprovement(Reward? reward, bool isWon, bool allowRed, UserProgression player)
    {
        if (reward?.Id is not { } id) return null;
        return reward.Type switch
        {
            // A part of an upgrade that can't be made yet improves no hero.
            RewardType.Upgrade when isWon => () => player.ImprovementCalculator.GetForUpgrade(id) is { Level: ImprovementLevel.Green } ready && HeroStep.FindWearer(player, id).IsReady ? ready : default,
            RewardType.Upgrade when allowRed => () => GetWish(player, id),
            RewardType.Item when player.itemProgression.GetItem(new ItemConfigId(id)) is { } item => 
                () => player.ImprovementCalculator.GetForItem(item.ConfigId, item.Level(), isInInventory: isWon) is { Level: ImprovementLevel.Green } ready ? ready : default,
            RewardType.Resource when reward.ResourceCategory is { } category && (category.IsAbilityToken() || category.IsHeroAscensionOrb() || category == ResourceCategory.machinesOfWarToken) =>
                () => !isWon || IsEnough(player, category, id) ? player.ImprovementCalculator.GetForResource_Expensive(category, id, onlyIncludeIfAllOtherRequirementsAreMet: category.IsAbilityToken()) : default,
            _ => null,
        };
    }

    /// <summary>Whether more heroes need the upgrade than the player has. Green when one can apply it now, another colour when the hero needs a higher level first.</summary>
    private static ImprovementState GetWish(UserProgression player, string upgradeId)
    {
        var (now, later) = (0, 0);
        foreach (var unit in player.UnitProgression.GetUnlockedUnits())
            foreach (var place in unit.GetUpgrades())
            {
                if (place.Applied || place.UpgradeId != upgradeId) continue;
                if (unit.CanUpgradeBeApplied(place.Index) == OperationRequirements.MissingExtraRequirements) later++;
                else now++;
            }
        var owned = player.UpgradeProgression.GetAmount(upgradeId);
        return now > owned ? ImprovementState.Green(1) : now + later > owned ? new(ImprovementLevel.Red, 1) : default;
    }

    /// <summary>Shows the progress towards a hero that the player does not have yet. The bar stands at the lower edge, as the name may follow below, with the amount above it.</summary>
    private void ShowShards(Reward? reward, Options options)
    {
        var unit = (options.ShowLockedUnitAnimatedShardsProgressBar || options.ShowLockedUnitShardsProgressBar) && reward is { ResourceCategory: ResourceCategory.Shards, Id: { } id }
            ? Player?.UnitProgression.GetUnit(id) : null;
        var status = unit?.IsLocked() == true
            ? KalnHeroDetailsScreen.IsUnitDiscovered(Player!.HeroReleaseEventProgression, Player.LegendaryEventProgression, Player.resourceProgression, unit) : default;
        var (height, isShown) = (Width * 0.2f, status.RequiredShardAmount > 0);
        _amount.RectTransform.AnchoredPosition = new(0, isShown ? height + 10 : 4);
        if (_shards != null) _shards.SceneObject.SetActive(isShown);
        _shardsNow = null;
        if (!isShown) return;
        if (_amount.Text != "") _amount.Say("UI/ForcedRewardAmount", ("REWARD_AMOUNT", Numbers.Write(reward!.Amount)));
        _shards ??= RectProgressBar.Create(this, Align.LowerCenter, 0, 6, Width - 12, height, "bar.fill.green");
        _shards.Init(status.RequiredShardAmount, updateText: true);
        _shards.ImmediatelySetValue(options.ShowLockedUnitShardsProgressBar ? status.CurrentShardAmount : status.CurrentShardAmount - reward!.Amount);
        if (!options.ShowLockedUnitShardsProgressBar) _shardsNow = status.CurrentShardAmount;
    }

    /// <summary>Shows the stars with which a hero is unlocked. They lie on the picture, above the texts.</summary>
    private void ShowHeroStars(Reward? reward)
    {
        if (_stars != null) EngineObject.Destroy(_stars.SceneObject);
        _stars = null;
        if (reward is not { Type: RewardType.Hero, Id: { } id } || Player?.UnitProgression is not { } units) return;
        var (count, color) = StarLook.Of(units.GetStarLevelForProgressionIndex(units.GetBaseProgressionIndex(id), id));
        var size = Width * StarShare;
        var written = _name is { SceneObject.ActiveSelf: true } name ? name.RectTransform.AnchoredPosition.Y + name.PreferredSize.Y : _amount.Text == "" ? Edge : Width * 0.28f;
        _stars = At(Shape.New<RectTransform>("Stars", "", this), Align.LowerCenter, 0, written, size * count, size);
        _stars.SiblingIndex = _picture.Transform.SiblingIndex + 1;
        for (var i = 0; i < count; i++)
        {
            Sign("star", "night", _stars, Align.MiddleLeft, (i - 0.2f) * size, 0, size * 1.4f);
            Sign("star", "gold", _stars, Align.MiddleLeft, i * size, 0, size).Color = color;
        }
    }

    private void ShowSource(LootSource source)
    {
        switch (source)
        {
            case >= LootSource.Star1 and <= LootSource.Star3: ShowStars(source - LootSource.Star1 + 1); break;
            case LootSource.Chance: Mark("dice", "gold"); break;
            case LootSource.BossDamage: Mark("sword", "enemy+30"); break;
            case LootSource.LootMultiplier: Mark("plus", "green+25"); break;
            case LootSource.LightningVictory: Mark("energy", "gold"); break;
            case >= LootSource.SurvivalMedalBronze and <= LootSource.SurvivalMedalPlatinum: ShowSurvivalSource((Medal)(source - LootSource.SurvivalMedalBronze)); break;
            case >= LootSource.SurvivalRarityUncommon and <= LootSource.SurvivalRarityLegendary:
                ShowSurvivalSource((Rarity)(source - LootSource.SurvivalRarityUncommon + 1));
                break;
            case >= LootSource.CampaignEventMedalBronze and <= LootSource.CampaignEventMedalGold: ShowCampaignEventMedal((Medal)(source - LootSource.CampaignEventMedalBronze)); break;
        }
    }

    /// <summary>Shows the icon of the event that gives the reward or adds to it.</summary>
    private void ShowEvent(IAdditionalLootSourceData? data)
    {
        if (data is GuildAdditionalLootSourceData { EmblemId: var emblem })
        {
            Mark("guild", "own+35");
            var size = _source!.RectTransform.SizeDelta.X;
            if (emblem != null) WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(size, size), _source.Transform).Stretch().Show(emblem);
        }
        else if (data is HeroReleaseEventAdditionalLootSourceData { FactionId: { } faction }) ShowSurvivalSource(KalnVisuals.FactionSprite(faction));
        else if (data is GameModeExtraRewardEventModuleData { rewards: var more } extra && (more.resource ?? more.xpBonus) is { } bonus)
        {
            ShowSurvivalSource(RelevantLiveEventsWidget.PictureOf(extra.config?.VisualId, more));
            (_note ??= BuildNote()).Say(RelevantLiveEventsWidget.WriteBonus(bonus));
        }
    }

    private void ShowName(Words name)
    {
        if (_name == null)
        {
            _name = Text("", "caption.center", this, Align.LowerCenter, 0, 0, Width - 6, 0, Align.LowerCenter).In("text").Rim();
            (_name.MinSize, _name.MaxSize, _name.RaycastTarget) = (11, _name.FontSize, false);
        }
        _name.SceneObject.SetActive(true);
        name.On(_name);
        // Long names have two lines, as they would be too small in one.
        _name.Wrap = false;
        _name.Wrap = _name.PreferredSize.X > Width * LongestInOneLine;
        _name.RectTransform.SizeDelta = new(Width - 6, Width * (_name.Wrap ? 0.36f : 0.22f));
        _name.RectTransform.AnchoredPosition = new(0, _amount.Text == "" ? 6 : Width * 0.28f);
        CentrePicture();
        if (_open is not { SceneObject.ActiveSelf: true }) return;
        // The text for an open reward has to fit into the part of the picture above the name.
        var (height, top) = (RectTransform.SizeDelta.Y, _name.RectTransform.AnchoredPosition.Y + _name.PreferredSize.Y);
        _open.FontSize = MathF.Min(_open.FontSize, (height - top) * 0.8f);
        _open.RectTransform.AnchoredPosition = new(0, top / 2 - _picture.RectTransform.AnchoredPosition.Y);
    }

    private TextLabel BuildNote()
    {
        var note = Text("", "caption.center", this, Align.UpperCenter, 0, NoteTop, Width - 8, 32, Align.MiddleCenter).Rim();
        FitCondition(note);
        return note;
    }

    private void Mark(string sign, string color)
    {
        if (_source == null)
        {
            var size = Width * MarkShare;
            _source = Panel("badge.dark", this, Align.UpperLeft, -8, 8, size, size);
            _sourceSign = Sign(sign, color, _source, Align.MiddleCenter, 0, 0, size * 0.74f);
            _source.Tell(() => HandleOnRewardSourceTapped(SceneObject));
        }
        _source.SceneObject.SetActive(true);
        (_sourceSign!.Sprite, _sourceSign.Color) = (Theme.Icon(sign), Theme.Color(color));
    }

    /// <summary>Shows how many stars are needed for the reward. They stand in a frame, so that they are not taken for a rating: the same reward may stand beside it without a condition.</summary>
    private void ShowStars(int needed)
    {
        var (star, word, edge) = (Width * 0.18f, Width * 0.26f, Width * 0.04f);
        var plate = ShowCondition(word + MostStars * star + 2 * edge);
        FitCondition(Text("UI/RewardForStars", "caption.center", plate, Align.MiddleLeft, edge, 0, word, Width * 0.22f, Align.MiddleCenter));
        for (var i = 0; i < MostStars; i++)
        {
            var size = i < needed ? star : star * 0.9f;
            Sign("star", i < needed ? "gold" : "muted-30", plate, Align.MiddleLeft, edge + word + i * star + (star - size) / 2, 0, size);
        }
        plate.Tell(() => HandleOnRewardSourceTapped(SceneObject));
    }

    private void ShowMaybe()
    {
        var plate = ShowCondition(Width * 0.86f);
        FitCondition(Text("UI/RewardMaybe", "caption.center", plate, Align.MiddleCenter, 0, 0, Width * 0.78f, Width * 0.24f, Align.MiddleCenter));
        plate.Tell(() => HandleOnRewardSourceTapped(SceneObject));
    }

    /// <summary>The text may shrink, as up to eight rewards stand side by side.</summary>
    private static void FitCondition(TextLabel text) => (text.MinSize, text.MaxSize) = (12, text.FontSize);

    private RectTransform ShowCondition(float width)
    {
        // The frame is made again each time, which happens only when the reward changes.
        if (_condition != null) EngineObject.Destroy(_condition.SceneObject);
        return _condition = Panel("pill.condition", this, Align.UpperCenter, 0, -Width * 0.03f, width, Width * 0.25f).RectTransform;
    }

    /// <summary>Shows an unknown reward as an outline that only tells its kind.</summary>
    private void ShowOpen()
    {
        _picture.Color = _outline;
        _open ??= Text("", "display", _picture, Align.MiddleCenter, 0, 0, Width, Width * 0.7f, Align.MiddleCenter).Rim(5).In("gold");
        (_open.Text, _open.FontSize, _open.MaxSize) = ("?", Width * 0.5f, 0);
        (_open.RaycastTarget, _open.RectTransform.AnchoredPosition) = (false, default);
        _open.SceneObject.SetActive(true);
    }

    private void ShowKind(Sprite sign)
    {
        _kind ??= Picture(null, this, Align.UpperRight, 2, 2, Width * 0.4f, Width * 0.4f);
        (_kind.Sprite, _kind.Color) = (sign, Color.White);
        _kind.SceneObject.SetActive(true);
    }

    private void ShowDraft(bool isDraft, Options options)
    {
        if (options.OverrideDraftRewardIndicator is { } sign) sign.SetActive(isDraft);
        if (!isDraft || options.OverrideDraftRewardIndicator != null) return;
        if (_chosen == null)
        {
            _chosen = Panel("badge", this, Align.UpperRight, 8, 8, Width * MarkShare, Width * MarkShare);
            Sign("help", "white", _chosen, Align.MiddleCenter, 0, 0, Width * MarkShare * 0.7f);
        }
        _chosen.SceneObject.SetActive(true);
    }

    private void ShowCost(Reward cost, Options options)
    {
        var size = Width * 0.4f;
        if (cost.ResourceCategory is { } category)
        {
            _price = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<ResourceWidget>(size, size), Transform);
            // The price has its own tile, which lies below its number.
            _price.Transform.SiblingIndex = _amount.Transform.SiblingIndex;
            At(_price, Align.MiddleCenter, (size - Width) / 2 + 4, (size - RectTransform.SizeDelta.Y) / 2 + 4, size, size).Show(category, cost.Id!, cost.Amount, new() { HideAmount = true });
        }
        if (options.AmountVisibility != Options.AmountVisibilityOptions.NeverShowAmount) SayAmount(cost.Type, cost.Amount, options);
    }

    private RectTransform BuildDone()
    {
        var done = Shape.New<RectTransform>("Done", "", this).Stretch(4, 4, 4, 4);
        var veil = Shape.New<Image>("Veil", "", done).Stretch();
        (veil.Sprite, veil.Color, veil.RaycastTarget, veil.KeepAspect) = (Sprite.White, Theme.Color("night/72"), false, false);
        Tick(done, Align.MiddleCenter, 0, 0, Width * 0.42f);
        return done;
    }

    private void Grey()
    {
        _frame.Style("tile");
        (_light.Color, _picture.Color) = (Color.Clear, new(0.7f, 0.7f, 0.7f));
        if (_kind != null) _kind.Color = _picture.Color;
    }

    /// <summary>Makes the tile grey. Called at the end, so that it includes all icons.</summary>
    private void GreyOut(Options options)
    {
        _isGrey = options.ShowGreyedOut;
        if (_isGrey) SceneObject.ShowAllChildrenAsGreySlow(true);
    }

    /// <summary>Returns the parts to the pool. They get their colours back first, as other tiles will use them.</summary>
    private void ReturnParts()
    {
        if (_isGrey) SceneObject.ShowAllChildrenAsGreySlow(false);
        (_isGrey, _price) = (false, null);
        WidgetPool?.ReturnAllTrackedInstances(this, forceDestroy: MemoryGameConfigToggles.destroyRewardWidgetSubWidgets);
    }

    private static Localize Localized(TextLabel label) => label.GetOrAddComponent<Localize>();

    /// <summary>The portrait of a unit.</summary>
    internal static Sprite PictureOf(string unitId) => KalnVisuals.UnitSprite(UnitNamingConventions.GetUnitIdForUniverse(unitId)) ?? PortraitArt.Get(UnitArt.Look(unitId), 256, clear: true);

    /// <summary>The icon of a currency beside amounts and prices. It is the same picture as that of the reward, so that players recognise it.</summary>
    internal static (Sprite Sprite, Color Color) SignOf(ResourceType type) => KalnVisuals.MediumResourceSprite(type) is { } own ? (own, Color.White) : PictureOf(Reward.ForResource(type, 1));

    /// <inheritdoc cref="SignOf"/>
    internal static (Sprite Sprite, Color Color) EnergySign => PictureOf(Reward.ForStamina("stamina", 1));

    /// <summary>The picture on a reward's tile, for flying pictures.</summary>
    internal static (Sprite Sprite, Color Color) PictureOf(Reward reward)
    {
        var look = RewardKinds.Of(reward).Look(reward, null);
        // Only hidden kinds have no picture.
        return (look.Picture ?? Sprite.White, look.Color ?? Color.White);
    }
}

/// <summary>Contains a reward's tile that can be moved, hidden and animated within its place.</summary>
public abstract class WrappedRewardWidget : PoolableWidget
{
    internal RewardWidget RewardWidgetTemplate = null!;
    internal RectTransform RewardWidgetContainer = null!;
    private RewardWidget? _rewardWidget;

    public RewardWidget RewardWidget => _rewardWidget ??= WidgetPool.GetTrackedInstance(this, GuiId, RewardWidgetTemplate, RewardWidgetContainer);

    public void Show(Reward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options, LootSource.Base);
    public virtual void Show(PossibleReward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options);
    public virtual void Show(LootReward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options);
    public void RewardFullyVisible() => _rewardWidget?.OnFullyVisible();

    public override void ReturnToPool()
    {
        _rewardWidget = null;
        base.ReturnToPool();
    }

    protected override void Build()
    {
        RewardWidgetContainer = Shape.New<RectTransform>("Reward", "", this).Stretch();
        RewardWidgetTemplate = CreateTemplate<RewardWidget>(this, RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
    }
}
