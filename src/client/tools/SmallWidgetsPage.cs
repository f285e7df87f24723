/*
 * Shows the game's small components on two sheets, one with single parts and one with parts of
 * lists. Each sheet is built in the same way: a component is added to a row or picture, its fields
 * are filled by hand, and then it is brought to a first state. The controls of the sheet then
 * drive the components through further states. What the controls have to remember, such as the
 * present rank or step, lives in local variables that their lambdas capture, so it begins anew
 * when the sheet is opened again.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows small parts that any page can have: the stars of a rank, a name, an alert, a flying reward, a time, a ribbon.</summary>
internal sealed class SmallWidgetsPage : GalleryPage
{
    public override string Name => "smallwidgets";
    public override int Order => 70;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        var page = sheet.Column(28);
        // There are two sheets, and an index other than 0 leads to the lines. A third one needs a
        // higher count and a branch of its own here.
        sheet.Count = 2;
        if (sheet.Index == 0) ShowParts(sheet, page);
        else ShowLines(sheet, page);
    }

    /// <summary>
    /// Builds the first sheet from top to bottom in a column, then the controls that refer to its
    /// parts.
    /// </summary>
    private static void ShowParts(GallerySheet sheet, RectTransform page)
    {
        var stars = Row(Section("RankView", page), 8);
        for (var i = 0; i < 5; i++) Sign("star", "gold", stars, 64);
        // The control moves shown on by shown % 4 + 1, so the ranks go 1, 2, 3, 4 and then 1
        // again.
        var (rank, shown) = (stars.SceneObject.Add<RankView>(), 1);
        rank.SetRank(shown);
        // The card sits on the same object as its label. The label is empty at first and is handed
        // over before the profile, whose name is to appear in it.
        var name = Text("", "body", Section("ProfileCard", page)).SceneObject.Add<ProfileCard>();
        name.displayName = name.Get<TextLabel>();
        name.SetUserProfile(new(new SocialUser { displayName = "Aldery" }));
        var alert = Text("Their turn", "title.center", Section("GameHudSpamAlert", page)).SceneObject.Add<GameHudSpamAlert>();
        alert.Show();
        var loading = Row(Section("ProgressBar", page), 20);
        // The group lies on the whole row, so the control for the per cents changes the alpha of
        // bar, text and star together.
        var (loaded, loadingGroup) = (loading.SceneObject.Add<ProgressBar>(), loading.SceneObject.Add<CanvasGroup>());
        var fill = Shape.New<Image>("Fill", "", loading).Size(600, 30);
        (fill.Sprite, fill.Kind, fill.KeepAspect, fill.Color) = (Sprite.White, ImageKind.Filled, false, Theme.Color("gold"));
        (loaded.progressBar, loaded.text, loaded.fullHighlight) = (fill, Text("", "number", loading), Sign("star", "gold", loading, 40).SceneObject);
        (loaded.canvasGroup, loaded.animation) = (loadingGroup, loaded.fullHighlight.Add<UIPunchAnimation>());
        (loaded.maxProgress, loaded.progress, loaded.bounceOnChange) = (100, 40, true);
        // The bar starts at 40 of 100, so the highlight for a full bar is off until the control
        // reaches 100.
        loaded.SetHighlight(false);
        var clock = CooldownClock.Create(Shape.New<RectTransform>("Clock", "", Section("CooldownClock", page)).Size(400, 60), Align.MiddleLeft, 0, 0, 300);
        ShowTime();

        var pair = Row(Section("ToggleOnCanvasVisibility", page), 40);
        // The eye has a canvas of its own, while the star lies beside that canvas. Switching the
        // canvas off therefore hides the eye directly, and the star just by way of the component.
        var drawn = Row(pair, 0).SceneObject.Add<Canvas>();
        Sign("eye", "cyan", drawn, 90).SceneObject.Add<ToggleOnCanvasVisibility>().objectsToToggle.Add(Sign("star", "gold", pair, 90).SceneObject);

        var moved = Row(Section("UiTweenAnimation, UIMaterialModifier, FadingBackground, CopyCanvasRendererColor", page), 40);
        moved.ChildAlignment = Align.MiddleCenter;
        var dance = Sign("star", "gold", moved, 90).SceneObject.Add<UiTweenAnimation>();
        (dance.loop, dance.loopDelay, dance.playOnAwake) = (true, 0.4f, true);
        // The first group grows the star to 1.4 and turns it by 72 degrees, the second brings it
        // back to its size. The turn is relative and is not undone, so it adds up to a full circle
        // after five loops.
        dance.tweenConfigChain.AddRange(
        [
            [new() { target = new(1.4f), easeType = Ease.BackOut, duration = 0.5f }, new() { tweenPropertyType = UiTweenAnimation.PropertyType.rotation, target = new(0, 0, 72), isRelative = true, duration = 0.5f }],
            [new() { target = Vector3.One, easeType = Ease.CubicInOut, duration = 0.4f }],
        ]);
        var opening = Sign("medal", "cyan", moved, 90);
        opening.Material = Art.Materials.Opening;
        var split = opening.SceneObject.Add<UIMaterialModifier>();
        // Runs from the present split to 0.5 in 1.4 seconds and back again, so a round takes 2.8
        // seconds. With -1 loops it goes on without end.
        var open = Tween.To(split, () => split.split, to => split.split = to, 0.5f, 1.4f, Ease.CubicInOut);
        (open.Loops, open.PingPong) = (-1, true);
        var faded = Text("FadingCanvasGroup", "heading", moved).SceneObject;
        // The component sits on the row, but the group it fades belongs to the text alone. The
        // neighbours in the row thus stay as they are. The group has to be set before Init and
        // FadeIn.
        var fading = moved.SceneObject.Add<FadingCanvasGroup>();
        fading.canvasGroup = faded.Add<CanvasGroup>();
        fading.Init();
        fading.FadeIn();
        var ground = Shape.New<Image>("Ground", "pill.low", moved).Size(130, 90);
        var behind = ground.SceneObject.Add<FadingBackground>();
        behind.OnShow();
        // The action is empty, because the button is here for its colour, which the star next to
        // it follows.
        var pressed = Act("Press", "button", moved, () => { });
        var shaded = Sign("star", "white", moved, 90);
        shaded.SceneObject.Add<Outline>().Color = Theme.Color("gold");
        shaded.SceneObject.Add<CopyCanvasRendererColor>().Follow(pressed.Get<Graphic>()!);
        var panel = Stack(page, 0, "pill.low").Size(900, 160);
        // The panel must have a layout element by now: the exclamation mark silences the compiler
        // and checks nothing when the code runs.
        var grown = panel.SceneObject.Add<PanelAppear>();
        (grown.layoutElement, grown.innerContent) = (panel.Get<LayoutElement>()!, Text("PanelAppear", "heading.center", panel).Transform);
        grown.Init(0.3f, 0.4f);

        var tiers = TieredProgressRewardsProgressBarWithoutRewardPreviews.Create(Stack(Section("TieredProgressRewardsProgressBarWithoutRewardPreviews", page)).Size(900, 120));
        tiers.Show(Tiers(0, 50));
        var health = GuildBossIngameHealthBar.Create(Section("GuildBossIngameHealthBar", page), 900);
        var tooltips = TooltipManager.Create(null);
        // Created without a parent, the manager would otherwise outlive this page when the scene
        // changes.
        tooltips.SceneObject.KeepAcrossScenes = false;
        health.Init(tooltips);
        // Captured by the controls. The three numbers merely store a new value, which is seen with
        // the next blow. As a blow passes before - after, the first one takes 800 - 300 = 500.
        var (full, before, after) = (1000, 800, 300);
        health.Show(full, before, 0, false);

        var place = Shape.New<RectTransform>("Gains", "", Section("MenuReward", page)).Size(900, 300);
        var gain = place.SceneObject.Add<MenuReward>();
        // Both patterns are built in the sheet's body and switched off by Template, so that they
        // are not seen themselves.
        gain.setup = new() { rewardIconPrefab = Template(Thing("coin", "gold", sheet.Body, Align.MiddleCenter, 0, 0, 70)), rewardTextPrefab = Template(Text("", "title.center", sheet.Body, Align.MiddleCenter, 0, 0, 300, 80)) };
        gain.iconContainer = Slot("Icons", place, Align.MiddleCenter, 0, 0, 900, 300);
        // The gains head for this coin in the upper right corner, away from the middle of the
        // place, where the control lets them start.
        gain.rewardTargetLocator = Sign("coin", "gold", place, Align.UpperRight, 0, 0, 64).Transform;

        // Set last, since the lambdas use the components made above.
        sheet.Controls =
        [
            new DebugButton("One rank more", () => rank.RankUp(shown = shown % 4 + 1)), new DebugButton("Alert", alert.Show),
            new DebugButton("30% more", () =>
            {
                // Goes from 40 to 70 and 100, then starts again at 10. Math.Min keeps a step from
                // passing the maximum.
                loaded.progress = loaded.GetFraction() >= 1 ? 10 : Math.Min(100, loaded.progress + 30);
                // Compares with exactly 100, which the line above reaches by its limit, so the
                // highlight goes off again when the bar restarts at 10.
                loaded.SetHighlight(loaded.progress == 100);
                loaded.Bounce();
            }),
            new DebugButton("The clock has a time", ShowTime), new DebugButton("The clock has a term", () => clock.ShowTerm("UI/BattleTokens_Next")),
            new DebugButton("A term within it", () => clock.SetParameterForTerm("TIME", "UI/PlayerProfilePopup_NoGuild")), new DebugButton("The clock has a text", () => clock.ShowAlternativeText("--:--")),
            new DebugToggle("The per cents are seen", () => loadingGroup.Alpha > 0, isOn => loaded.SetGroupAlpha(isOn ? 1 : 0)),
            new DebugButton("Fade out", () =>
            {
                fading.FadeOut();
                behind.OnHide();
            }),
            new DebugButton("Fade in", () =>
            {
                fading.FadeIn();
                behind.OnShow();
            }),
            new DebugButton("Grow open", () => grown.Init(0, 0.4f)),
            new DebugToggle("The eye is drawn, and the star with it", () => drawn.Enabled, isOn => drawn.Enabled = isOn),
            new DebugButton("A gain", () => gain.ShowReward(place.Position, "+120", 120)),
            new DebugButton("Two tiers", () =>
            {
                // Goes back to the start first, so that each press shows the same way from level 0
                // with 50 points to level 2 with 20.
                tiers.Show(Tiers(0, 50));
                tiers.Show(Tiers(2, 20));
            }),
            new DebugButton("A blow at the boss", () => health.Show(full, before, before - after, false)),
            new DebugNumber("The boss's health", 1, 2000, () => full, to => full = to), new DebugNumber("Before the blow", 0, 2000, () => before, to => before = to),
            new DebugNumber("After the blow", 0, 2000, () => after, to => after = to),
        ];

        // Used for the first state and by a control, so the clock can return to the same time
        // after it has shown a term or a text.
        void ShowTime() => clock.UpdateTime(TimeSpan.FromMinutes(40), TimeSpan.FromHours(1));

        // Makes a progress over three tiers that differs just in level and points, so that two
        // calls can be compared by the bar.
        static TieredProgressRewardsProgress Tiers(int level, int points) => new() { RatingDeltas = [100, 200, 300], UncappedProgression = new() { level = level, progressOnLevel = points } };

        // Turns a finished part into a pattern: it is switched off, and its object is returned for
        // a field that wants a prefab.
        static SceneObject Template(Component it)
        {
            it.SceneObject.SetActive(false);
            return it.SceneObject;
        }
    }

    /// <summary>Shows the parts of lists.</summary>
    private static void ShowLines(GallerySheet sheet, RectTransform page)
    {
        var line = Row(Section("ChatElement", page), 20);
        var chat = line.SceneObject.Add<ChatElement>();
        Sign("person", "own+45", line, 72).Tap(chat.OnAvatarClicked);
        chat.goldIcon = Sign("crown", "gold", line, 44).SceneObject;
        var words = Stack(line, 4).Grow();
        (chat.headerText, chat.messageText, chat.timestampText) = (Text("", "caption", words).In("own+50"), Text("", "body", words), Text("", "caption", line));
        // Holds what the line was last told. The action handed to Set flips it and passes the new
        // value on, so the first call disables the line and the second enables it.
        var isSent = true;
        // The time is taken from the server's clock, less five minutes, so that the message is not
        // dated by the clock of the device.
        chat.Set(1, KalnCore.TimeManager.ServerTimeUtc() - TimeSpan.FromMinutes(5), null, "Aldery", "Who has shards to spare?", showGoldIcon: true, enabled: isSent, () => chat.SetEnabled(isSent = !isSent));

        var step = Row(Section("BountyTierElement, CampaignChestBase, LootChestView", page), 20);
        var tier = step.SceneObject.Add<BountyTierElement>();
        (tier.notReachedGroup, tier.activeGroup, tier.completedGroup) = (Sign("lock", "muted", step, 64).SceneObject, Sign("star", "gold", step, 64).SceneObject, Sign("check", "green", step, 64).SceneObject);
        var content = Stack(step, 4).Grow();
        (tier.contentGroup, tier.titles) = (content.SceneObject, [Text("Third step", "heading", content)]);
        tier.howToUnlock = Text("Defeat 20 enemies", "caption", content);
        tier.unitContainer = Picture(RewardWidget.PictureOf("Aurvane"), step, Align.MiddleCenter, 0, 0, 90, 90).SceneObject;
        // Shares the row with the tier, but has its own place for the chest. ShowStep keeps the
        // two in line.
        var chest = step.SceneObject.Add<CampaignChestBase>();
        var chestPlace = Shape.New<RectTransform>("Chest", "", step).Size(130, 130);
        // Twice as wide as its place, the light reaches 65 beyond it on each side. It is made
        // before the model so that it lies behind the chest.
        chest.activeEffect = Light("gold/70", chestPlace, Align.MiddleCenter, 0, 0, 260, 260, "rays").Spin().SceneObject;
        var model = Slot("Model", chestPlace, Align.MiddleCenter, 0, 0, 120, 120);
        chest.chestContainer = model.SceneObject;
        var (holder, held) = (chestPlace.SceneObject.Add<LootChestView>(), 0);
        holder.chestContainer = model;
        // Both chests are switched off and serve as patterns. The control swaps them with held = 1
        // - held, which goes between 0 and 1.
        SceneObject[] chests = [Chest("epic"), Chest("legendary")];
        holder.UpdateChestPrefab(chests[held]);
        (tier.isCheatModeEnabled, tier.onCheatButtonPressed) = (() => true, () => ShowStep(isDone: true));
        // Comes after the groups and the light are set, as ShowStep switches all of them. The way
        // to the finished state leads through the tier's own cheat button, whose action is set
        // above.
        ShowStep(isDone: false);

        const int Steps = 8;
        var track = Section("CrusadeNextReward", page);
        var (rewards, done) = (Shape.New<RectTransform>("Rewards", "", track).Size(900, 150), 0);
        var road = Shape.New<RectTransform>("Steps", "", track).Size(900, 24);
        // Spreads the stars evenly around the middle, 900 / 8 = 112.5 apart, from -393.75 to
        // 393.75. The 2f matters: an integer division would make 3 of 3.5 and shift the row.
        for (var i = 0; i < Steps; i++) Sign("star", "muted", road, Align.MiddleCenter, (i - (Steps - 1) / 2f) * 900 / Steps, 0, 24);
        var marker = Shape.New<RectTransform>("Next", "", rewards).Stretch().SceneObject.Add<CrusadeNextReward>();
        (marker.progressBarSegmentsRoot, marker.boundaries, marker.movingArrow) = (road, rewards, Sign("down", "gold", marker, Align.LowerCenter, 0, 0, 30).Transform);
        (marker.movingContent, marker.nextSetReward) = (Picture(null, marker, Align.UpperCenter, 0, 0, 110, 110), Picture(null, marker, Align.UpperCenter, 0, 0, 90, 90));
        // The marker needs its road, arrow and pictures first, so this call follows the wiring.
        ShowNext();

        var small = Row(Section("FadeImage, RadialFillupImage, UIPunchAnimation, UIPunchImageColor, SlideUIElements, AnimatePosition", page), 40);
        small.ChildAlignment = Align.MiddleCenter;
        var comes = Sign("eye", "cyan", small, 90).SceneObject.Add<FadeImage>();
        var fills = Sign("star", "gold", small, 90).SceneObject.Add<RadialFillupImage>();
        fills.SetFull();
        var jumps = Sign("medal", "gold", small, 90).SceneObject.Add<UIPunchAnimation>();
        var blinks = Sign("medal", "cyan", small, 90).SceneObject.Add<UIPunchImageColor>();
        blinks.PunchColor = Theme.Color("enemy");
        var slides = small.SceneObject.Add<SlideUIElements>();
        // Each sign lies in a place of its own. The row arranges the places, which leaves the
        // signs within them free to be moved by the animation.
        for (var i = 0; i < 3; i++) slides.RectTransforms.Add(Sign("check", "green", Shape.New<RectTransform>("Place", "", small).Size(60, 60), Align.MiddleCenter, 0, 0, 60).RectTransform);
        var goes = Sign("star", "white", Shape.New<RectTransform>("Place", "", small).Size(60, 60), Align.MiddleCenter, 0, 0, 60).SceneObject.Add<AnimatePosition>();
        var last = Row(Section("OffsetShake, SimpleToggleButton_ExchangableSprite", page), 40);
        var shaken = Sign("medal", "gold", last, 90);
        var choice = Sign("eye", "cyan", last, 90).SceneObject.Add<SimpleToggleButton_ExchangableSprite>();
        (choice.Image, choice.EnabledSprite, choice.DisabledSprite, choice.OnToggle) = (choice.Get<Image>()!, choice.Get<Image>()!.Sprite, shaken.Sprite, choice.SetState);
        choice.SetState(true);
        choice.Image.Tap(choice.HandleOnToggled);
        // The picture fades in; its frame comes and goes with the place for it.
        var loads = Row(Section("ImageFromAssetBundle, LoadGameObjectFromAssetBundleIfPossible", page), 40);
        var (picture, damage) = (Shape.New<Image>("Picture", "", loads).Size(110, 110).SceneObject.Add<ImageFromAssetBundle>(), 0);
        picture.SceneObject.Add<FadeImage>();
        (picture.LoadStyle, picture.ShowStyle) = (ImageFromAssetBundle.LoadStyleType.Async, ImageFromAssetBundle.ShowStyleType.Fade);
        var frame = Shape.New<RectTransform>("Frame", "", picture).Stretch().SceneObject;
        // Switched off before the loader is added, as the loader acts when it is enabled. It would
        // otherwise start before its reference and flags are set; switching the frame on below
        // then begins the loading.
        frame.SetActive(false);
        var framed = frame.Add<LoadGameObjectFromAssetBundleIfPossible>();
        (framed.GameObjectFromAssetBundle, framed.AssetBundleReference) = (frame.Add<GameObjectFromAssetBundle>(), new() { guid = "avatarFrame:" + PlayerAvatarFrameView.Ids[^1] });
        framed.LoadOnEnable = framed.UnloadOnDisable = true;
        frame.SetActive(true);
        ShowPicture();
        sheet.Controls =
        [
            new DebugButton("Another picture", ShowPicture), new DebugButton("With or without a frame", () => frame.SetActive(!frame.ActiveSelf)),
            new DebugButton("Shake the medal", () =>
            {
                // The component is added now, as the list moves its entries after they are made.
                var shake = shaken.GetOrAddComponent<OffsetShake>();
                (shake.MinOffsetX, shake.MaxOffsetX) = (-12, 12);
                // Later presses start the same component again, since GetOrAddComponent adds one
                // just when there is none.
                shake.StartShake();
            }),
            new DebugButton("Finish the step", tier.OnCheatButtonPressed), new DebugButton("Next step of the track", () => ShowNext(done + 1)),
            new DebugButton("Another chest", () => holder.UpdateChestPrefab(chests[held = 1 - held])),
            new DebugButton("Move the small ones", () =>
            {
                comes.FadeIn();
                // Fills from 0 to 1 in 3 seconds, although the star was full before, so that the
                // filling can be seen on each press.
                fills.SetFillOverTime(0, 1, 3);
                jumps.Trigger();
                blinks.Trigger();
                slides.SlideIn();
                goes.SetTarget(fills.Transform);
                // Runs the share of the way up to 1 on all three axes within a second, and
                // FastForward ends the movement once the tween is done.
                Tween.To(goes, () => goes.AnimatedPositionPercentage, to => goes.AnimatedPositionPercentage = to, Vector3.One, 1, Ease.CubicInOut).OnDone(goes.FastForward);
            }),
        ];

        // Counts before it takes the remainder, so the first picture is type 1, and type 0 comes
        // with the twelfth call.
        void ShowPicture() => picture.Show(NamingConventions.Units.DamageProfileSprite((KalnBattle.DamageProfileType)(++damage % 12)));

        // Stores the step as well as showing it, so the control can ask for done + 1. After step 7
        // the remainder of 8 leads back to 0.
        void ShowNext(int to = 0) => marker.Refresh(done = to % Steps, Steps - 1, Steps, Reward.ForResource(ResourceType.gems, 100), Reward.ForResource(ResourceType.gold, 100));

        // Like Template, makes a part in the sheet's body and hides it, here with the rarity as
        // its colour.
        SceneObject Chest(string rarity)
        {
            var it = Thing("chest", rarity, sheet.Body, Align.MiddleCenter, 0, 0, 120).SceneObject;
            it.SetActive(false);
            return it;
        }

        // Exactly one of the three groups is on: the star for an open step or the check for a
        // finished one. The lock stays off in both cases, and the light shines with the check.
        void ShowStep(bool isDone)
        {
            tier.notReachedGroup.SetActive(false);
            tier.activeGroup.SetActive(!isDone);
            tier.completedGroup.SetActive(isDone);
            chest.activeEffect.SetActive(isDone);
        }
    }
}
