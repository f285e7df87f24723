/*
 * Shows one enemy line-up before an attack and starts the battle against it. Show stores the
 * address of the line-up, and Fill reads everything else from the war, both at the opening and
 * after each change of the war's state that is reported while the popup listens. When Fill no
 * longer finds a living line-up, the popup does not open, or closes. A tap on the button goes
 * through GuildWarsAttack, which gathers the battle data and asks the war whether an attack may
 * begin, and Start then hands the data to Battles.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsBattlePreviewPopup> guildWarsBattlePreviewPopup => field ??= Create<GuildWarsBattlePreviewPopup>();
}

/// <summary>A line-up of the enemy before an attack: who is left of it and how hurt, what helps them, and what it is worth. Follows what others do there.</summary>
public sealed class GuildWarsBattlePreviewPopup : PanelPopup, IGuildWarsStateChangedListener
{
    /// <summary>
    /// The height of a face follows from its width: the card keeps the proportions of
    /// HeroWidgetView, and BelowCard is added for the part under it. Inner is 80 less than Width
    /// and does not follow it by itself.
    /// </summary>
    private const float FaceWidth = 152, FaceHeight = FaceWidth * HeroWidgetView.Height / HeroWidgetView.Width + GuildWarsWarZoneUnitWidget.BelowCard, RewardWidth = 150, RewardHeight = 156, OwnerWidth = 460,
        OwnerHeight = 96, EmblemSize = 56, Inner = 952;

    /// <summary>
    /// Just the address is kept and not the slot. The slot is looked up again for each use, so that
    /// what others did in the meantime is seen.
    /// </summary>
    private (string ZoneId, int Part, int Slot) _address;
    /// <summary>
    /// Blocks further taps once a start is under way. Show clears it, because the same popup is
    /// used again for other line-ups.
    /// </summary>
    private bool _isStarting;
    private WidgetList<PlayerIdentityWidget> _owner = null!;
    private WidgetList<GuildEmblemWidget> _emblem = null!;
    private TextLabel _title = null!, _guild = null!;
    private PowerBalance _balance = null!;
    private Fact _points = null!, _first = null!, _rarity = null!, _heroes = null!, _debuff = null!, _garrison = null!, _time = null!;
    private GuildWarsAttemptsWidget _attempts = null!;
    private GuildWarsEnlistmentBannerWidget _enlistmentBanner = null!;
    private SceneObject _attacker = null!, _rewardsGroup = null!;
    private WidgetList<PlayerAvatarWidget> _attackerFace = null!;
    private TextLabel _attackerName = null!;
    private WidgetList<GuildWarsWarZoneUnitWidget> _enemies = null!;
    private Image _noMachine = null!, _busy = null!, _capFrame = null!;
    private WidgetList<GuildWarsBuffWidget> _buffs = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CostButton _attack = null!;
    private OnlineOfflineButton _start = null!;

    private UserProgression Player => Menus.Player;
    private IGuildWarPhaseProgression War => Player.GuildWarPhaseProgression;

    /// <summary>Its guards stand on the board, but belong to no line-up.</summary>
    private WarZoneBuffData? Garrison => War.GetActiveBuffs(_address.ZoneId).Find(buff => buff.triggeredAbilityType == TriggeredAbilityType.EnvGarrison);

    protected override float Width => 1032;

    /// <returns>Whether there is such a line-up, and anybody of it is left.</returns>
    public bool Show(string warZoneId, int zonePartIndex, int slotIndex)
    {
        (_address, _isStarting) = ((warZoneId, zonePartIndex, slotIndex), false);
        // Comes before the registration, so that a failed Show leaves no listener behind and no
        // half-open popup. The caller learns of it through the result.
        if (!Fill()) return false;
        War.RegisterStateChangeListener(this);
        FpsTracker.GetSingleton().BeginContext("BPP");
        AnimateShow();
        return true;
    }

    public void HandleOnGuildWarsStateChanged()
    {
        // Somebody else may have finished off the line-up while the player was looking at it. Then
        // there is nothing left to show, and the popup closes.
        if (!Fill()) AnimateHide();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // Done as soon as the hiding starts, so that a change during the animation neither fills
        // the popup again nor hides it twice. It is the counterpart of the registration in Show.
        War.DeregisterStateChangeListener(this);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Fill shows these two, so they have to be hidden here again. That waits for the end of
        // the animation, as they would otherwise vanish from a popup that is still visible.
        _start.Hide();
        _liveEvents.Hide();
    }

    protected override void Build()
    {
        var head = Row(Body, 24);
        var words = Stack(head, 12).Grow();
        _title = Text("", "title", words);
        var enemy = Row(words, 16);
        _owner = new(this, Shape.New<RectTransform>("Owner", "", enemy).Size(OwnerWidth, OwnerHeight), OwnerWidth, OwnerHeight);
        var guild = Row(enemy, 10).Grow();
        guild.SceneObject.Name = "Guild";
        _emblem = new(this, Shape.New<RectTransform>("Emblem", "", guild).Size(EmblemSize, EmblemSize), EmblemSize, EmblemSize);
        _guild = Text("", "body", guild).In("enemy+35").Grow();
        guild.Tap(() =>
        {
            // The guild is looked up at the time of the tap. As long as the enemy is not known,
            // the tap does nothing.
            if (War.GetTeamGuildData(FrontLineAffiliation.Enemy)?.guildId is { } guildId) ViewCommandExecutor.ShowGuildDetailsPopup(guildId);
        });
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", head).Size(70, 10);
        _balance = PowerBalance.Create(Body, it => TooltipManager?.ShowTitleDescription(it, ArrowPosition.Up, KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower));
        // The faces and the placeholder for a missing machine of war share this grid, which is why
        // Fill has to put the placeholder at the end again.
        var enemies = Grid(Body, FaceWidth, 6);
        (_enemies, _noMachine) = (new(this, enemies, FaceWidth, FaceHeight), PowerBalance.CreateNoMachine(enemies, FaceWidth, FaceHeight));
        var facts = Grid(Body, 420, 10);
        _points = Fact.Create("star", "gold", facts, ShowPoints);
        _first = Fact.Create("star", "gold", facts, ShowPoints);
        _rarity = Fact.Create("balance", "violet+30", facts).Explain("UI/GuildWars_Cap_Title", "UI/GuildWars_Cap_Text");
        // The frame covers the whole fact. It must not catch the pointer, or the explanation
        // beneath could not be reached, and the layout has to ignore it, or it would take up room
        // like a further element.
        _capFrame = Shape.New<Image>("Frame", "frame", _rarity).Stretch();
        (_capFrame.RaycastTarget, _capFrame.SceneObject.Add<LayoutElement>().Ignore) = (false, true);
        _heroes = Fact.Create("people", "own+35", facts, it => TooltipManager?.ShowCharacterRestrictionForGuildWars(it, War.GetExhaustedUnits(), Player.UnitProgression));
        _attempts = GuildWarsAttemptsWidget.Create(facts);
        _time = Fact.Create("clock", "gold", facts);
        _time.Explain("UI/GuildWars_TimeLimit_Title", "UI/GuildWars_TimeLimit_Text");
        _garrison = Fact.Create("people", "enemy+30", facts, ShowGarrison);
        _debuff = Fact.Create("down", "green", facts);
        _buffs = new(this, Grid(Body, 420, 8));
        // The section is kept as a whole, so that its heading disappears together with the
        // rewards.
        var won = Section("UI/BattlePreviewPopup_Rewards", Body);
        (_rewards, _rewardsGroup) = (new(this, Grid(won, RewardWidth, 18), RewardWidth, RewardHeight), won.SceneObject);
        var attacker = Row(Body, 14, "line.enemy");
        (attacker.Padding, _attacker) = (new(20, 20, 14, 14), attacker.SceneObject);
        Sign("sword", "enemy+30", attacker, 40);
        _attackerFace = new(this, Shape.New<RectTransform>("Attacker", "", attacker).Size(EmblemSize, EmblemSize), EmblemSize, EmblemSize);
        _attackerName = Text("", "body", attacker).Grow();
        // The war is passed as a function, so that the banner asks for the current one each time.
        _enlistmentBanner = GuildWarsEnlistmentBannerWidget.Create(Body, () => War);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        _liveEvents.Init(Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker);
        // The action is empty on purpose: the OnlineOfflineButton created below sits on the same
        // button and handles the tap.
        _attack = CostButton.Create("UI/GuildWars_WarView_GoToAttack_Button", "button.green", Body, () => { });
        _attack.SceneObject.Add<GreenAsGold>();
        // The reason is worked out when it is asked for, from the address at that moment, so it
        // need not be set again in Fill.
        _attack.Breathe(0.012f).TellWhyNot(() => GuildWarsAttack.WhyNot(War, _address.ZoneId, _address.Part, _address.Slot));
        // The lock shares its parent with the words of the button. Fill switches on one of the
        // two, depending on whether somebody is attacking.
        _busy = Sign("lock", "muted", _attack.Words.Transform.Parent!, 56);
        _busy.Transform.SiblingIndex = 0;
        _start = OnlineOfflineButton.On(_attack.Get<Button>()!);
        _start.Init(isReady =>
        {
            // The second of two quick taps would take a token.
            if (isReady && !HasJustOpened) OnStartBattleButtonClicked();
        }, FlyoutManager);
    }

    private bool Fill()
    {
        var (zoneId, part, index) = _address;
        // Whatever the rest relies on is checked before any widget is touched. A zone without a
        // type is looked up with the default value of the type. A defeated line-up counts as gone,
        // like one that does not exist.
        if (War.GetGuildWarId() == null || War.GetWarZone(zoneId) is not { } zone || War.GetZoneConfig(zone.warZoneType ?? default) is not { } tier || War.GetWarZoneSlot(zoneId, part, index) is not { } slot
            || slot.IsDefeated()) return false;
        // Returns the faces, buffs and other pooled widgets of the last Fill, or each change of
        // state would add a second set. It stands after the check, so that a popup about to close
        // keeps its content while it hides.
        ReturnAllTrackedInstancesToPool();
        var units = Player.UnitProgression;
        var (enemies, machine) = (slot.GetLineUpModels(units, out var power), slot.GetMachineOfWarLineUpModel(units, out var machinePower));
        var cap = tier.GetRarityCap(index);
        var usable = War.GetUsableAndExhaustedUnits(includeMachinesOfWar: true, (zoneId, index)).Usable;
        // The power shown is that of the heroes and the machine of war together. Both calls above
        // have to come first, as they deliver the two parts.
        power += machinePower;

        // Line-ups are counted from 0 inside and from 1 on the screen, so index 0 reads as number
        // 1.
        _title.Say(() => $"{HudTexts.Get(KalnLocalization.GuildWars.WarZoneNameTerm(War.GetWarZoneConfig(zone.warZoneType ?? default)?.visualId))}, {HudTexts.Get("UI/GuildWars_LineUp", ("NUMBER", Numbers.Write(index + 1)))}");
        // The member alone is not enough: it is null for guards and also for a player who has left
        // the guild. The second argument tells these two apart.
        ShowOwner(War.GetOccupyingGuildMember(zoneId, part), zone.GetWarZonePart(part)?.IsOccupied() == true);
        // Heroes count for no more than the line-up allows.
        var ownPower = usable.GetPowerOfStrongestTeam(GuildWarsDefence.Places);
        // The balance shows the plain power of the enemy, but the difficulty is taken from the
        // power that WeighHeroes returns, compared with the player's strongest team.
        _balance.Show(ownPower, power, units.GetDifficultyIndexForPower(IUnitProgressionExtensions.WeighHeroes(power), ownPower), units);
        foreach (var enemy in enemies) Add(enemy, isMachineOfWar: false);
        // Added after the heroes, so that the machine of war takes the last place, where the
        // placeholder stands otherwise.
        if (machine != null) Add(machine, isMachineOfWar: true);
        _noMachine.SceneObject.SetActive(machine == null);
        // Adding faces can change the order in the grid, so the placeholder is moved behind them
        // after each Fill. With six children it gets index 5.
        _noMachine.Transform.SiblingIndex = _noMachine.Transform.Parent!.ChildCount - 1;
        var (points, forZone) = (War.GetScoreLeftForLineup(zoneId, part, index)?.TotalScoreLeft() ?? 0, GetScoreForZone());
        // The score for the zone is above 0 just when this line-up is the last to hold it. Then
        // both amounts are named in one text.
        if (forZone > 0) _points.Say(false, "UI/GuildWars_BPP_GainableScoreAndZone", ("AMOUNT", points), ("ZONE", forZone));
        else _points.Say(false, text => KalnLocalization.GuildWars.BPP_GainableScore(text, points));
        var forFirst = GuildWarsCommandHelper.GetScoreForFirstLineup(War);
        // The whole fact disappears when there is no score for a first line-up to be had.
        _first.SceneObject.SetActive(forFirst > 0);
        _first.Say(false, "UI/GuildWars_BPP_FirstLineup", ("AMOUNT", forFirst));
        _rarity.Say(false, text => KalnLocalization.GuildWars.GuildWars_Deploy_Rarity(text, cap));
        // The name of the style comes from the enum value in lower case, so each rarity that can
        // be a cap needs a frame style of that name.
        _capFrame.Style($"frame.{cap}".ToLowerInvariant());
        _heroes.Say(false, "UI/GuildWars_BPP_StillAble", ("AMOUNT", usable.Count));
        _attempts.Show(GuildWarsCommandHelper.CreateAttemptsData(War));
        // The war calculates the time for an encounter, but none has begun yet. A made-up one that
        // starts at this moment of the server's clock gives the time an attack would have now. The
        // zero offset keeps the time zone of the device out of it.
        var time = War.GetRemainingEncounterTime(new() { createdOn = new DateTimeOffset(Player.TimeSource.GetServerTimeUtcAsDateTime().Ticks, TimeSpan.Zero).ToUnixTimeMilliseconds() });
        // Rounded to whole minutes but never below 1, so 20 seconds still read as 1. Math.Round
        // takes halves to the even number: 2.5 minutes become 2.
        _time.Say(false, "UI/GuildWars_TimeLimit_Fact", ("AMOUNT", Math.Max(1, (int)Math.Round(time.TotalMinutes))));
        // The number of guards depends on the amount of the buff and on the cap of this line-up.
        // Without a garrison, or without a config for this cap, it is 0 and the fact is hidden
        // below.
        var guards = Garrison is { } garrison && garrison.buffAbilityConfig.TryGetValue(cap, out var config)
            ? config.GetVariableForLevel(AbilityVariableType.nrOfSummons, new(garrison.buffAmount), fallbackToDefault: true) : 0;
        _garrison.SceneObject.SetActive(guards > 0);
        _garrison.Say(false, "UI/GuildWars_Garrison_Fact", ("AMOUNT", guards));
        _debuff.SceneObject.SetActive(slot.attemptDebuff > 0);
        var weaker = GuildWarsAttemptDebuffWidget.GetReduction(slot.attemptDebuff, War.GetAttemptDebuffPercentageOfCurrentBattlefieldLevel());
        _debuff.Say(false, Numbers.Write(slot.attemptDebuff));
        // Set again in each Fill, because the function holds on to this slot and this reduction
        // and would otherwise explain old numbers.
        _debuff.Explain(rows => GuildWarsAttemptDebuffWidget.Explain(rows, slot.attemptDebuff, weaker));
        foreach (var buff in War.GetActiveBuffs(zoneId)) _buffs.Add().Show(buff, isSource: false, FrontLineAffiliation.Enemy, TooltipManager);
        var reward = War.GetPossibleRewardForBattle(zoneId, part, index);
        _rewardsGroup.SetActive(reward != null);
        if (reward is { } won) _rewards.Add().Show(won, default);
        _enlistmentBanner.Show(GuildWarsCommandHelper.CreateEnlistmentData(War));
        _liveEvents.Show(GameMode.GuildWars, true, RelevantLiveEventsWidget.Context.BattleScreen);
        // A running attack shows here if a guild member is found for its user. If not, the lock
        // and the strip stay off, and the look of the button still follows the answer of the war.
        var attacker = War.GetActiveEncounter(zoneId, part, index) is { } encounter ? War.GetGuildMember(encounter.userId) : null;
        _attacker.SetActive(attacker != null);
        if (attacker != null) _attackerFace.Add().Show(attacker.CreateAvatarData());
        _attackerName.Say(KalnLocalization.GuildWars.AttackingPlayer_Tooltip, attacker?.displayName);
        // Two cannot fight there at once.
        _busy.SceneObject.SetActive(attacker != null);
        _attack.Words.SceneObject.SetActive(attacker == null);
        // The price is shown even when the player cannot pay it. HasEnoughAttemptsForAttack tells
        // the button which of the two is the case.
        _attack.Show(Cost.Of(ResourceType.guildWarToken, War.GetBattleStartCost().Amount, War.HasEnoughAttemptsForAttack));
        // Shortly before the war ends no attack can begin any more.
        _attack.Look("button.green", () => War.CanStartGuildWarsBattle(zoneId, part, index) is YesCanStartGuildWarsBattle);
        _start.Show(isOnlineOnly: true);
        return true;

        void Add(UnitModelWithHealth enemy, bool isMachineOfWar) => _enemies.Add().Show(
            new GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff(enemy, it => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(it, enemy.UnitModel, null), null, ShowProgressBarText: true), isMachineOfWar,
            skipAnimationDelay: true);
    }

    /// <param name="member">None for guards, and for whoever has left the guild.</param>
    private void ShowOwner(GuildMemberDto? member, bool isOccupied)
    {
        // Adding is enough although there is one owner, because Fill has returned the previous
        // widget to the pool before.
        _owner.Add().Show(GuildWarsCommandHelper.CreatePlayerIdentityData(member, isOccupied, ViewCommandExecutor, TooltipManager));
        var guild = War.GetTeamGuildData(FrontLineAffiliation.Enemy);
        _guild.Text = PlayerText.Of(guild?.guildName);
        // Without an icon the place stays empty, as the emblem of the last Fill is already back in
        // the pool.
        if (guild?.icon is { } icon) _emblem.Add().Show(icon);
    }

    private void ShowGarrison(SceneObject anchor)
    {
        // Looked up again at the tap, since the buff may have ended after the fact was drawn.
        if (Garrison is { } garrison) GuildWarsCommandHelper.ShowBuff(TooltipManager, anchor, garrison, isSource: false);
    }

    /// <returns>0 as long as other line-ups hold the zone, too.</returns>
    private int GetScoreForZone()
    {
        // A zone without a type has no score to look up. A line-up that is missing or no longer
        // alive cannot be the one that decides the zone.
        if (War.GetWarZone(_address.ZoneId) is not { warZoneType: { } type } zone || War.GetWarZoneSlot(_address.ZoneId, _address.Part, _address.Slot) is not { } last || !last.IsAlive()) return 0;
        // The line-up itself is left out of the test, as it still stands. With three line-ups in
        // the zone and two defeated the score is returned, with one defeated it is 0. A part
        // without slots does not stand in the way.
        return zone.GetParts().SelectMany(part => part.warZoneSlots ?? []).All(slot => slot == last || slot.IsDefeated()) ? War.GetScoreForWarZoneDefeat(type) : 0;
    }

    private void ShowPoints(SceneObject anchor)
    {
        if (War.GetScoreLeftForLineup(_address.ZoneId, _address.Part, _address.Slot) is not { } left) return;
        DynamicTooltipDefinition rows = new();
        // The tooltip names the points for a single unit, so the sum is divided by the units left:
        // 300 points for 5 units give 60 each. With no unit left it says 0 instead of dividing by
        // zero.
        rows.AddTitle(KalnLocalization.GuildWars.BPP_ScoreBreakdown_Tooltip_Top).AddSeparator()
            .AddDescription(text => KalnLocalization.GuildWars.BPP_ScoreBreakdown_Tooltip_KillUnits(text, left.unitsLeft, left.unitsLeft == 0 ? 0 : left.killUnits / left.unitsLeft))
            .AddDescription(text => KalnLocalization.GuildWars.BPP_ScoreBreakdown_Tooltip_EliminateLineUp(text, left.lineupElimination));
        if (GuildWarsCommandHelper.GetScoreForFirstLineup(War) is > 0 and var forFirst)
            rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_FirstLineUpElimination(text, forFirst));
        if (GetScoreForZone() is > 0 and var forZone) rows.AddDescription(text => text.Show("UI/GuildWars_BPP_ScoreBreakdown_Tooltip_TakeZone", ("SCORE", Numbers.Write(forZone))));
        TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    private void OnStartBattleButtonClicked()
    {
        var (zoneId, part, index) = _address;
        if (_isStarting) return;
        // The data is gathered before the question whether an attack may begin, because a missing
        // line-up needs another answer than a refusal: the popup closes and the battle tab opens.
        if (GuildWarsAttack.Create(Player, zoneId, part, index) is not { } attack)
        {
            // There is nobody left to attack.
            AnimateHide();
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        if (!GuildWarsAttack.CanStart(War, zoneId, part, index, out var whyNot))
        {
            // Some refusals come without a reason, and then no message appears. The attack is
            // refused all the same.
            if (whyNot != null) FlyoutManager?.ShowGenericMessage(whyNot, _attack.SceneObject);
            // For ordinary players a refusal ends here. In cheat mode a message offers to start
            // nevertheless, with the data gathered above.
            if (!Player.FeatureUnlocker.IsCheatModeEnabled()) return;
            _isStarting = true;
            FlyoutManager?.ShowCheatOverrideMessage(() => Start(attack));
            return;
        }
        Start(attack);
    }

    private void Start(GuildWarBattleData attack)
    {
        // Set before the menus are hidden, so that another tap in between cannot start a second
        // battle.
        _isStarting = true;
        Menus.HideAllMenus();
        // Everything the battle needs is in the attack by now, so it does not depend on the popup
        // that has just been hidden.
        Menus.Battles!.StartGuildWarsMatch(attack);
    }
}

/// <summary>What an attack on a line-up begins with.</summary>
internal static class GuildWarsAttack
{
    /// <param name="whyNot">None where it can begin, and where nobody can tell.</param>
    public static bool CanStart(IGuildWarPhaseProgression war, string zoneId, int part, int slot, out Action<Localize>? whyNot)
    {
        // The war answers with a type for each outcome, and the switch turns it into a message.
        // The encounter with a known member has to come before the general one, so that the
        // attacker is named where possible.
        var answer = war.CanStartGuildWarsBattle(zoneId, part, slot);
        whyNot = answer switch
        {
            ActiveEncounterCannotStartGuildWarsBattle { AttackingGuildMember: { } member } => text => KalnLocalization.GuildWars.Flyout_OtherPlayer(text, member.displayName),
            ActiveEncounterCannotStartGuildWarsBattle => KalnLocalization.GuildWars.AttackFailed_OtherPlayer,
            NotEnoughTokensCannotStartGuildWarsBattle => KalnLocalization.GuildWars.Flyout_OutOfAttemps,
            OutOfTimeCannotStartGuildWarsBattle => KalnLocalization.GuildWars.Flyout_OutOfTime,
            AllUnitsExhaustedCannotStartGuildWarsBattle => KalnLocalization.GuildWars.Flyout_AllUnitsExhausted,
            NotEnlistedCannotStartGuildWarsBattle => KalnLocalization.GuildWars.Flyout_NotEnlisted,
            _ => null,
        };
        // Callers have to go by this result and not by whyNot, which is null for a permitted
        // attack and also for a refusal that the switch does not list.
        return answer is YesCanStartGuildWarsBattle;
    }

    /// <summary>For a resting pointer.</summary>
    public static Action<Localize>? WhyNot(IGuildWarPhaseProgression war, string zoneId, int part, int slot)
    {
        // The result is dropped on purpose, as the pointer needs nothing but the reason.
        CanStart(war, zoneId, part, slot, out var whyNot);
        return whyNot;
    }

    /// <returns>None when the war or the line-up is gone.</returns>
    public static GuildWarBattleData? Create(UserProgression player, string zoneId, int part, int index)
    {
        IGuildWarPhaseProgression war = player.GuildWarPhaseProgression;
        // Each look-up has to succeed, or there is no attack at all. A zone without a type is
        // looked up with the default value, the same way as in Fill, so both agree on the zone.
        if (war.GetGuildWarId() is not { } warId || war.GetWarZone(zoneId) is not { warZoneType: var type } || war.GetWarZoneConfig(type ?? default) is not { } zone
            || war.GetZoneConfig(type ?? default) is not { } tier || war.GetWarZoneSlot(zoneId, part, index) is not { } slot) return null;
        // The cap comes from the index of the line-up and not from the zone alone. It limits the
        // attackers and also selects the config of each buff.
        var (cap, buffs) = (tier.GetRarityCap(index), war.GetActiveBuffs(zoneId));
        // The buffs go in twice, as abilities for the battle and as a plain list with their
        // amounts. For the defender there are three cases: a known member, a user id alone if the
        // member has left the guild, and null if nobody occupied the part.
        return new(
            zoneId, part, index, warId, slot.GetLineUpModels(player.UnitProgression, out _), slot.GetMachineOfWarLineUpModel(player.UnitProgression, out _), zone.boardId ?? "", zone.spawnPointsSet, cap,
            CreateAbilities(buffs, cap, slot.attemptDebuff, war.GetAttemptDebuffPercentageOfCurrentBattlefieldLevel()), buffs.ConvertAll(buff => new GuildWarBuff(buff.triggeredAbilityType, buff.buffAmount)),
            war.GetOccupyingGuildMember(zoneId, part) ?? (war.GetWarZone(zoneId)?.GetWarZonePart(part)?.occupiedByUserId is { } gone ? new() { userId = gone } : null));
    }

    /// <summary>Buffs have as many levels as their values; more of them do nothing more.</summary>
    internal static EnvironmentAbilities CreateAbilities(List<WarZoneBuffData> buffs, Rarity cap, int debuffs, int debuffPercentage)
    {
        EnvironmentAbilities abilities = new();
        foreach (var buff in buffs)
        {
            // A buff without a config for this cap has no effect in the battle. It still appears
            // in the plain list that Create makes.
            if (!buff.buffAbilityConfig.TryGetValue(cap, out var config)) continue;
            TriggeredAbilityConfigId id = new(buff.triggeredAbilityType);
            // Stored by type, so a second buff of the same type replaces the config, while the
            // list of abilities below gets an entry for each.
            abilities.AbilitiesConfigurations[id] = config;
            // The shortest list of values sets the limit: an amount of 5 with lists of 3 and 4
            // values gives level 3. A config without variables has no limit, and it needs its own
            // case because Min fails on an empty sequence.
            var level = Math.Min(buff.buffAmount, config.Variables.Count == 0 ? buff.buffAmount : config.Variables.Values.Min(values => values.Count));
            // An amount of 0 leaves the config in place but adds no ability.
            if (level > 0) abilities.Abilities.Add(new() { ConfigId = id, Level = new(level) });
        }
        AddAttemptDebuffEnvironmentAbility(abilities, debuffs, debuffPercentage);
        return abilities;
    }

    /// <summary>There also before the first attack, when it takes nothing.</summary>
    private static void AddAttemptDebuffEnvironmentAbility(EnvironmentAbilities abilities, int debuffs, int debuffPercentage)
    {
        TriggeredAbilityConfigId debuff = new(TriggeredAbilityType.EnvAttemptDebuff);
        AbilityConfiguration weakened = new();
        // Constants are stored as text, so 2 earlier attempts at 10 percent become "2" and "10".
        // Unlike the buffs, this ability gets its numbers here and no level.
        weakened.Constants[AbilityConstantType.amount] = $"{debuffs}";
        weakened.Constants[AbilityConstantType.hpPct] = $"{debuffPercentage}";
        abilities.AbilitiesConfigurations[debuff] = weakened;
        abilities.Abilities.Add(new() { ConfigId = debuff });
    }
}
