/*
 * Lets guild leaders pick the battlefield level for the guild's wars and shows others the same
 * facts. Show registers the popup with the war, fills the page and asks the server how many guilds
 * fight on each level; replies and taps lead back to Fill, which rebuilds the rows from the
 * present state. Two numbers steer it: the level that the war has and the level marked in the
 * popup. OnConfirmed sends the marked one, but the popup takes it as saved when
 * HandleOnGuildWarsStateChanged sees the war's level change. The pooled widgets below draw levels,
 * conditions and zones, and hand taps back through callbacks.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first access and kept, so the fields of the popup outlive a closing. That is
    /// why Show sets the state of the last opening back.
    /// </summary>
    public IMenu<GuildWarsBattlefieldSelectionPopup> guildWarsBattlefieldSelectionPopup => field ??= Create<GuildWarsBattlefieldSelectionPopup>();
}

/// <summary>How hard the guild's wars are, and what they pay. Leaders choose before a war; all others can look.</summary>
public sealed class GuildWarsBattlefieldSelectionPopup : PanelPopup, IGuildWarsStateChangedListener
{
    /// <summary>
    /// SaveTime limits how long the loading popup waits for the server after a confirmation. Faint
    /// is the opacity of the auto-pick row where it can't be used.
    /// </summary>
    private const float SaveTime = 10, ZoneWidth = 420, Faint = 0.5f;
    /// <summary>
    /// Zones on the friendly front line, read with the indexes 0 to 14 when Fill sorts them.
    /// </summary>
    private const int FrontLineZones = 15;

    /// <summary>
    /// Invoked when the war's level changes while the popup listens, whoever in the guild changed
    /// it. It is not invoked for a mere tap on a level.
    /// </summary>
    private Action? _onBattlefieldChanged;
    /// <summary>
    /// The phase at opening. Another phase closes the popup.
    /// </summary>
    private GuildWarsStatus _phase;
    /// <summary>
    /// _level is what the war has, _chosen what is marked here. They differ between a tap and the
    /// server's confirmation. Level 0 means that the guild sits the war out.
    /// </summary>
    private int _level, _chosen;
    /// <summary>
    /// _isChanging holds while a confirmation waits for the server, _isCounting while a count of
    /// guilds is asked for. _isFilling marks changes of the switch made by code, which
    /// OnAutoPickChanged has to ignore.
    /// </summary>
    private bool _isChanging, _isFilling, _isCounting;
    /// <summary>
    /// Kept from the last opening until a new reply comes, so older counts can be shown for a
    /// moment.
    /// </summary>
    private List<GuildDistributionDto> _guilds = [];
    private TextLabel _header = null!, _zonesHead = null!, _confirmText = null!;
    private Fact _debuff = null!, _cap = null!;
    private Countdown _start = null!;
    private WidgetList<GuildWarsBattlefieldLevelWidget> _levels = null!;
    private WidgetList<GuildWarsBattlefieldLevelZoneWidget> _zones = null!;
    private WidgetList<GuildWarsBattlefieldConditionWidget> _conditions = null!;
    private SceneObject _tooFew = null!;
    private Toggle _autoPick = null!;
    private Button _confirm = null!;

    protected override string Title => "UI/GuildWars_BattlefieldSelection_Title";
    protected override float Width => 1000;

    private UserProgression Player => Menus.Player;
    /// <summary>
    /// Read anew at each use rather than kept, because the object differs between the phases and
    /// can be missing. Methods therefore test it first and go on with their local copy.
    /// </summary>
    private IGuildWarsSharedState? War => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State;
    private GuildWarsStatus Phase => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().Status;

    /// <summary>No other follows for which a battlefield could be chosen.</summary>
    private bool IsLastWar => Player.GuildWarProgression.IsLastPhaseOfSeason(GuildWarsStatus.Preparation) || Player.GuildWarProgression.IsLastPhaseOfSeason(GuildWarsStatus.War);

    public void Show(Action? onBattlefieldChanged)
    {
        // Without a war or its list of levels there is nothing to choose from, so the popup does
        // not open and registers nothing.
        if (War is not { } war || war.GetBattlefieldConfig()?.battlefieldLevels == null) return;
        (_onBattlefieldChanged, _phase, _isChanging, _isCounting, _level, _chosen) = (onBattlefieldChanged, Phase, false, false, war.GetBattlefieldLevel(), war.GetBattlefieldLevel());
        // Undone in OnStartedHiding.
        war.RegisterStateChangeListener(this);
        // The mark is set for those who may choose, and it carries the season, so each season has
        // a mark of its own.
        if (IsAdmin(war) && Player.GuildWarProgression.GetCurrentSeason() is { } season) Player.FeatureUnlocker.TryMark(Seen.GuildWarBattleFieldSelection, [$"{season}"]);
        Fill();
        AnimateShow();
        CountGuilds(war);
        // Its power may have changed since it was last asked for.
        if (Player.guildProgression.GetCurrentGuildId() is { } guild) Menus.viewCommandExecutor.ViewGuild(guild, (_, _, _) => FillAgain());
    }

    private void CountGuilds(IGuildWarsSharedState war)
    {
        // One request at a time, since state changes can come faster than replies. Show clears the
        // flag, so a reply that never came does not block the next opening.
        if (_isCounting) return;
        _isCounting = true;
        // A reply without a list keeps the counts known so far, but still frees the way for the
        // next request.
        war.FetchGuildWarBattlefieldLevelGuildDistribution(guilds =>
        {
            (_isCounting, _guilds) = (false, guilds ?? _guilds);
            FillAgain();
        });
    }

    private void FillAgain()
    {
        // Replies can arrive after the popup has been closed. They must not fill it then.
        if (!IsHidden()) Fill();
    }

    public void HandleOnGuildWarsStateChanged()
    {
        // What could be chosen before the war can't be chosen in it.
        if (War is not { } war || Phase != _phase || war.GetBattlefieldConfig()?.battlefieldLevels == null)
        {
            AnimateHide();
            return;
        }
        // A new level replaces an unconfirmed choice, too: with _level 2 and _chosen 4, a change
        // to 3 sets both to 3. If another part of the state changed, the player's choice stays.
        if (war.GetBattlefieldLevel() != _level)
        {
            _level = _chosen = war.GetBattlefieldLevel();
            // The loading popup is closed only if this popup opened it and still waits. After the
            // timeout the flag is down, yet a late change of level is taken over all the same.
            if (_isChanging) Menus.viewCommandExecutor.HideLoadingPopup();
            _isChanging = false;
            _onBattlefieldChanged?.Invoke();
        }
        Fill();
        CountGuilds(war);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // Both phases are deregistered because the current war may already be another object than
        // the one Show registered with, or none at all.
        Player.GuildWarPreparationPhaseProgression.DeregisterStateChangeListener(this);
        Player.GuildWarPhaseProgression.DeregisterStateChangeListener(this);
    }

    protected override void Build()
    {
        _header = Text("", "body.center", Body).In("muted+30").NameAtRest("UI/GuildWars_Enlisted_Title", "UI/GuildWars_Enlisted_Text");
        _start = Countdown.On(Text("", "body.center", Body).In("gold"));
        _levels = new(this, Stack(Body, 10));
        var about = Row(Body, 12);
        _zonesHead = Text("", "heading", about).Grow();
        _debuff = Fact.Create("down", "green", about);
        _debuff.Explain("UI/GuildWars_AttemptDebuff_Title", "UI/GuildWars_AttemptDebuff_Text");
        // A tap on the cap compares it with the guild's own defence.
        _cap = Fact.Create("shield", "own+35", about, ShowDefenceThatCounts);
        _zones = new(this, Grid(Body, ZoneWidth, 8));
        _conditions = new(this, Grid(Body, ZoneWidth, 8));
        _tooFew = Text("UI/GuildWars_BattlefieldSelection_TooFewEnlisted", "body.center", Body).In("gold").SceneObject;
        var auto = Row(Body, 12, "line");
        auto.Padding = new(22, 22, 8, 8);
        _autoPick = Switch("UI/GuildWars_BattlefieldSelection_AutoPick", auto, false, OnAutoPickChanged);
        // The same WhyNot serves the button and OnConfirmed, so the reason shown and the check
        // before sending can't differ.
        _confirm = Act("UI/GuildWars_BattlefieldSelection_Button_Confirm", "button.primary", Body, OnConfirmed).Main().TellWhyNot(WhyNot);
        // The label is kept because Fill changes the wording when the choice is to rest.
        _confirmText = _confirm.GetInChildren<TextLabel>(inactive: true)[0];
    }

    private void Fill()
    {
        if (War is not { } war || war.GetBattlefieldConfig() is not { battlefieldLevels: { } levels } config) return;
        // Rows of the last filling go back to the pool first. Without this, each Fill would add
        // its levels, zones and conditions below the old ones.
        ReturnAllTrackedInstancesToPool();
        var (enlisted, all) = GuildWarsCommandHelper.GetEnlistedMemberCounts(war);
        // Nobody enlists while the guild rests.
        _header.SceneObject.SetActive(_level > 0);
        _header.Say(KalnLocalization.GuildWars.BattlefieldSelection_Battlefields_Info, enlisted, all);
        var isPreparation = war is IGuildWarPreparationPhaseProgression;
        // Zero or less is taken to mean that no further war is coming. Outside the preparation,
        // the text for resting is then left out.
        var nextWar = Player.GuildWarProgression.GetTimeTilNextWarStart();
        // Whoever only thinks about it reads what it means, too. After a season's last war there is none to wait for.
        var isResting = (_level == 0 || _chosen == 0) && (isPreparation || nextWar > TimeSpan.Zero);
        Action<Localize, string> when = (isResting, isPreparation) switch
        {
            (true, true) => KalnLocalization.GuildWars.BattlefieldSelection_NoWar_Description,
            (true, false) => KalnLocalization.GuildWars.BattlefieldSelection_NoWar_Description_WarPhase,
            (false, true) => KalnLocalization.GuildWars.BattlefieldSelection_NoWar_Label,
            (false, false) => KalnLocalization.GuildWars.BattlefieldSelection_NoWar_Label_WarPhase,
        };
        // Whoever rests now has no part in the end of this war.
        var left = isResting && !isPreparation ? nextWar : war.GetTimeLeft();
        // The remaining time becomes a fixed end on the server's clock, so the countdown does not
        // depend on the clock of the device.
        _start.Show(
            Player.TimeSource.GetServerTimeUtcAsDateTime() + left, Player.TimeSource, (label, first, second) => when(label, TimeStringUtil.OneLineFormat(first, second)));
        // The guild's own level stays open even if its conditions are no longer met. Locked levels
        // can be tapped as well, which is how a player finds out what they take. A level without
        // an entry in _guilds gets null, the same as before the first reply.
        foreach (var level in levels)
            _levels.Add().Show(level, level.battlefieldLevel == _chosen, isOwn: level.battlefieldLevel == _level, level.battlefieldLevel == _level || GetWhatIsMissing(level) == null,
                _guilds.Find(it => it.battlefieldLevel == level.battlefieldLevel)?.numGuilds, () =>
            {
                _chosen = level.battlefieldLevel;
                Fill();
            });

        var chosen = levels.Find(level => level.battlefieldLevel == _chosen);
        // Whoever rests fights for no zones.
        var zones = chosen is { battlefieldLevel: > 0 } ? chosen.zoneTiers ?? [] : [];
        _zonesHead.SceneObject.SetActive(zones.Count > 0);
        _zonesHead.Say(KalnLocalization.GuildWars.BattlefieldSelection_Zones_Headline, _chosen);
        // If no level was found, the comparison with null is false and the sign is hidden. The cap
        // below works likewise, but also needs a war that uses the guild's defence for the bonus
        // score.
        _debuff.SceneObject.SetActive(chosen?.attemptDebuffPercent > 0);
        _debuff.Say(false, "UI/GuildWars_AttemptDebuff_Fact", ("PERCENT", chosen?.attemptDebuffPercent ?? 0));
        _cap.SceneObject.SetActive(chosen?.defensePowerCap > 0 && war.IsUsingGuildDefensePowerForBonusScore());
        _cap.Say(false, Numbers.Write(chosen?.defensePowerCap ?? 0));
        // The highest level whose conditions hold now, used to find zones that would count for
        // more there. It asks for enlisted members, whereas GetWhatIsMissing asks for all members.
        // Levels without conditions always qualify; without a guild, they are the only ones. If
        // none qualifies, the result is null and no zone is marked.
        var possible = levels.FindAll(level => level.battlefieldEligibility is not { } needed || Player.guildProgression.GetCurrentGuildState() is { } guild
            && guild.Level.GetValue() >= needed.minGuildLevel && guild.TotalPlayerPower >= needed.minGuildPower && enlisted >= needed.minOptedInPlayers).MaxBy(level => level.battlefieldLevel);
        var caps = GuildWarsCommandHelper.GetBattlefieldZoneTierRarityCounts(config.zoneTiers);
        // As the guild sees them on its front, from the last to the first.
        var order = Enumerable.Range(0, FrontLineZones).Select(i => war.GetWarZone(FrontLineAffiliation.Friendly, FrontLineZones - 1 - i)?.warZoneType).ToList();
        // IndexOf gives -1 for a type that is not on the front. As uint this is 4294967295, which
        // puts such zones at the end instead of the start.
        foreach (var zone in zones.OrderBy(it => (uint)order.IndexOf(it.warZoneType)))
        {
            // Compares the same type of zone on both levels. If the marked level is itself the
            // best possible one, the tiers are equal and nothing is marked.
            var isDowngrade = possible?.zoneTiers?.Find(it => it.warZoneType == zone.warZoneType) is { } other && other.zoneTierId > zone.zoneTierId;
            _zones.Add().Show(
                war.GetWarZoneConfig(zone.warZoneType)?.visualId ?? "", zone.zoneTierId, caps.GetValueOrDefault(zone.zoneTierId) ?? [], war.GetSourceBuff(zone.warZoneType),
                isDowngrade ? possible!.battlefieldLevel : null, TooltipManager);
        }
        var missing = chosen == null ? null : GetWhatIsMissing(chosen);
        // Whoever rests learns what the easiest one takes.
        if ((chosen is { battlefieldLevel: 0 } ? levels.Find(level => level.battlefieldLevel == 1) : chosen)?.battlefieldEligibility is { } needed) ShowConditions(needed, enlisted, isResting: chosen is { battlefieldLevel: 0 });
        if (chosen is { battlefieldLevel: 0 })
        {
            // Resting has a condition on the player's own power level as well, added below those
            // of level 1.
            var powerLevel = GuildWarsCommandHelper.GetPowerLevelNeeded(Player);
            _conditions.Add().Show(Player.playerProgression.GetClaimedPowerLevel().GetValue() >= powerLevel, text => KalnLocalization.GuildWars.BattlefieldSelection_NoWarRequirements_MinPlayerLevel(text, powerLevel));
        }
        // Setting the switch must not reach the server as if the player had tapped it, so the flag
        // stays up until On has been set.
        _isFilling = true;
        // The whole row is two parents above the switch. This depends on how Build nests it:
        // another layer in between would hide or fade the wrong object.
        var auto = _autoPick.Transform.Parent!.Parent!.SceneObject;
        auto.SetActive(war.CanSetAutoPickBattlefieldLevel());
        auto.GetOrAddComponent<CanvasGroup>().Alpha = IsLastWar ? Faint : 1;
        // In the last war the switch shows off, even if the setting is still stored as on.
        _autoPick.On = war.HasSetAutoPickBattlefieldLevel() && !IsLastWar;
        _isFilling = false;
        // A hint, not a bar: with 25 members, 12 enlisted and 20 needed, nothing is missing for
        // GetWhatIsMissing, so the level can be confirmed while this line warns that more have to
        // enlist.
        _tooFew.SetActive(isPreparation && IsAdmin(war) && missing == null && enlisted < chosen?.battlefieldEligibility?.minOptedInPlayers);
        // With the war's own level marked there is nothing to save.
        _confirm.SceneObject.SetActive(_chosen != _level);
        // The button only looks switched off. It still takes taps, so that the player can learn
        // the reason.
        _confirm.Style(isPreparation && IsAdmin(war) && missing == null ? "button.primary" : "button.off").Main();
        _confirmText.Say(_chosen == 0 ? "UI/GuildWars_BattlefieldSelection_NoWar_Button_Confirm" : "UI/GuildWars_BattlefieldSelection_Button_Confirm");
    }

    private void ShowConditions(BattlefieldEntryEligibilityConfigDto needed, int enlisted, bool isResting)
    {
        // Each condition is measured against the guild, so without one no rows are added. A
        // minimum of 0 counts as no condition and gets no row either.
        if (Player.guildProgression.GetCurrentGuildState() is not { } guild) return;
        if (needed.minGuildLevel > 0) _conditions.Add().Show(guild.Level.GetValue() >= needed.minGuildLevel, text => KalnLocalization.GuildWars.BattlefieldSelection_Zones_Condition1(text, needed.minGuildLevel));
        if (needed.minGuildPower > 0) _conditions.Add().Show(guild.TotalPlayerPower >= needed.minGuildPower, text => KalnLocalization.GuildWars.BattlefieldSelection_Zones_Condition3(text, needed.minGuildPower));
        // For a level to fight on, enlisted members count. With 20 needed and 12 enlisted, a guild
        // of 25 gets the clock, since enough could still enlist, but a guild of 18 gets the cross.
        if (needed.minOptedInPlayers <= 0) return;
        // Nobody enlists for a war in which the guild does not take part.
        if (isResting)
            _conditions.Add().Show(guild.Members.Count >= needed.minOptedInPlayers, text => KalnLocalization.GuildWars.BattlefieldSelection_NoWarRequirements_MinGuildMembers(
                text, guild.Members.Count, needed.minOptedInPlayers));
        else
            _conditions.Add().Show(
                enlisted >= needed.minOptedInPlayers, text => KalnLocalization.GuildWars.BattlefieldSelection_Zones_Condition2(text, enlisted, needed.minOptedInPlayers),
                canStillBeMet: guild.Members.Count >= needed.minOptedInPlayers);
    }

    /// <summary>Of the guild's own defence, as it stands.</summary>
    private void ShowDefenceThatCounts(SceneObject anchor)
    {
        // Read for the marked level, not the war's, so the tooltip fits the cap that was tapped.
        if (War is not { } war || war.GetTeamData(FrontLineAffiliation.Friendly) is not { } team || war.GetBattlefieldConfig().GetBattlefieldLevelConfig(_chosen) is not { } level) return;
        // Fallen units are counted in. Only the current power is taken; the cap of the level takes
        // the place of the total.
        var power = team.defendingFrontline.GetFrontlinePower(Player.UnitProgression, countDeadUnits: true).current;
        DynamicTooltipDefinition rows = new();
        rows.AddTitle("UI/GuildWars_DefensePowerCap_Tooltip_Header").AddDescription(text => text.Show("UI/GuildWars_DefensePowerCap_Tooltip_Description")).AddSeparator()
            .AddSubtitle(text => KalnLocalization.GuildWars.WarStatusPopupFriendlyText(text, team.guildWarGuildData?.guildName))
            .AddDescription(text => GuildWarsCommandHelper.ShowPower(text, new() { current = power, total = level.defensePowerCap }));
        TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Up, rows, replaceExistingTooltip: true);
    }

    /// <summary>
    /// Roles are compared by rank. Without a membership the role is null, the comparison is false
    /// and the player counts as no admin.
    /// </summary>
    private bool IsAdmin(IGuildWarsSharedState war) => Player.guildProgression.GetMyGuildMember()?.role >= war.GetMinimumAdminRole();

    /// <returns>None where the guild may fight.</returns>
    private (string Term, (string, object?)[] Parameters)? GetWhatIsMissing(BattlefieldLevelConfigDto level)
    {
        // Null also stands for a level without conditions and for a player without a guild.
        // Otherwise the first unmet condition is returned, in the order members, guild level,
        // power, so a guild short of two learns of one at a time.
        if (level.battlefieldEligibility is not { } needed || Player.guildProgression.GetCurrentGuildState() is not { } guild) return null;
        // Developers are alone in theirs.
        if (guild.Members.Count < needed.minOptedInPlayers && !Player.FeatureUnlocker.IsCheatModeEnabled())
            return ("UI/GuildWars_BattlefieldSelection_NoWar_Requirements_MinGuildMembers", [("AMOUNT", guild.Members.Count), ("MIN_AMOUNT", needed.minOptedInPlayers)]);
        if (guild.Level.GetValue() < needed.minGuildLevel) return ("UI/GuildWars_BattlefieldSelection_ConfirmButton_Flyout_ReachGuildLevel", [("GUILD_LEVEL", needed.minGuildLevel)]);
        // The power is compared as a number and written out only for the message.
        return guild.TotalPlayerPower < needed.minGuildPower ? ("UI/GuildWars_BattlefieldSelection_NeedsPower", [("POWER", Numbers.Write(needed.minGuildPower))]) : null;
    }

    private void OnConfirmed()
    {
        // A second tap while the first still waits is dropped, as is one on the level that the war
        // already has.
        if (_isChanging || War is not { } war || _chosen == _level) return;
        if (WhyNot() is { } reason) FlyoutManager?.ShowGenericMessage(reason, _confirm.SceneObject);
        else if (war is IGuildWarPreparationPhaseProgression preparation)
        {
            // The server tells everybody, the player too.
            _isChanging = true;
            // Success does not end here but in HandleOnGuildWarsStateChanged, which closes the
            // loading popup. If no change of level comes in time, this callback lowers the flag,
            // so that the player can confirm again.
            Menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/GuildWars_BattlefieldSelection_Save_InProgress", SaveTime, () =>
            {
                _isChanging = false;
                Menus.viewCommandExecutor.ShowLoadingErrorPopup("UI/GuildWars_BattlefieldSelection_Save_GenericError");
            });
            // Sent last: flag and loading popup have to be in place already if the change is
            // reported during this call.
            preparation.PickBattlefieldLevel(_chosen);
        }
    }

    /// <returns>None where the choice can be confirmed.</returns>
    private Action<Localize>? WhyNot()
    {
        // OnConfirmed has already returned when there is no war, so null does not let a
        // confirmation through here.
        if (War is not { } war) return null;
        // The order sets which reason is told: first the phase, then the role, then the conditions
        // of the level. A plain member in the war phase reads that it is too late, not that a
        // leader is needed.
        if (war is not IGuildWarPreparationPhaseProgression) return text => text.Show(GuildWarsCommandHelper.TooLateTerm);
        if (!IsAdmin(war)) return text => text.Show("UI/GuildWars_BattlefieldSelection_ConfirmButton_Flyout_GuildLeaderPermission");
        // The pattern with term and parameters matches only if GetWhatIsMissing returned
        // something. Nothing missing, or a level that is not in the list, gives null.
        return war.GetBattlefieldConfig()?.battlefieldLevels?.Find(level => level.battlefieldLevel == _chosen) is { } chosen && GetWhatIsMissing(chosen) is var (term, parameters)
            ? text => text.Show(term, parameters) : null;
    }

    private void OnAutoPickChanged(bool isOn)
    {
        // Ends the call that is caused by Fill or by the line at the end of this method.
        if (_isFilling || War is not { } war) return;
        // In the last war, or if the setting is refused, the switch jumps back. The last line
        // assigns from left to right: flag up, switch to the opposite of isOn, flag down.
        if (IsLastWar)
            FlyoutManager?.ShowGenericMessage("UI/GuildWars_BattlefieldSelection_AutoPickBattlefieldLevel_Flyout_LastWar", _autoPick.SceneObject);
        else if (war.SetAutoPickBattlefieldLevel(isOn)) return;
        (_isFilling, _autoPick.On, _isFilling) = (true, !isOn, false);
    }
}

/// <summary>A battlefield: what everything counts there, what a victory pays, and how many guilds fight on it.</summary>
public sealed class GuildWarsBattlefieldLevelWidget : PoolableWidget
{
    /// <summary>
    /// Replaced by each Show, while the tap handler from Build stays. A widget from the pool thus
    /// calls back for the level it shows now.
    /// </summary>
    private Action? _onClicked;
    private Image _plate = null!, _lock = null!;
    private TextLabel _number = null!, _name = null!;
    private Fact _score = null!, _guilds = null!, _reward = null!;

    /// <param name="isOwn">The guild fights there.</param>
    /// <param name="guilds">None while it is not known.</param>
    public void Show(BattlefieldLevelConfigDto level, bool isChosen, bool isOwn, bool isOpen, int? guilds, Action onClicked)
    {
        _onClicked = onClicked;
        SceneObject.Name = $"Battlefield{level.battlefieldLevel}";
        // The marked level wins over the locked look, so a locked level can be seen to be chosen.
        // The plate below tells instead where the guild fights.
        this.Style(isChosen ? "line.own" : isOpen ? "line" : "line.off");
        _plate.Style(isOwn ? "plate.next" : isOpen ? "plate.rare" : "plate.dark");
        _lock.SceneObject.SetActive(!isOpen);
        // The lock lies in the same place as the number, so a locked level leaves the number
        // empty.
        _number.Text = isOpen ? Numbers.Write(level.battlefieldLevel) : "";
        _number.In(isOwn ? "goldText" : "text");
        _name.Say(level.battlefieldLevel == 0 ? KalnLocalization.GuildWars.BattlefieldStatus : KalnLocalization.GuildWars.BattlefieldSelection_LevelWidget_Level, level.battlefieldLevel);
        // Level 0 has no battles to score. Since widgets are reused, the sign is set both ways,
        // not just hidden.
        _score.SceneObject.SetActive(level.battlefieldLevel > 0);
        _score.Say(false, text => KalnLocalization.GuildWars.BattlefieldSelection_LevelWidget_ScoreMultiplier(text, level.scoreFactorPercent));
        _score.Explain((title, text) =>
        {
            KalnLocalization.GuildWars.BattlefieldSelection_Info_Tooltip_Multiplier_Title(title);
            KalnLocalization.GuildWars.BattlefieldSelection_Info_Tooltip_Multiplier(text, level.scoreFactorPercent);
        });
        _guilds.Say(false, text => KalnLocalization.GuildWars.BattlefieldSelection_LevelWidget_Guilds(text, guilds));
        _guilds.Explain((title, text) =>
        {
            KalnLocalization.GuildWars.BattlefieldSelection_Info_Tooltip_Guilds_Title(title);
            // The tooltip has no text of its own for an unknown count and borrows the one from the
            // row.
            if (guilds is { } known) KalnLocalization.GuildWars.BattlefieldSelection_Info_Tooltip_Guilds(text, known);
            else KalnLocalization.GuildWars.BattlefieldSelection_LevelWidget_Guilds(text, null);
        });
        _reward.SceneObject.SetActive(level.warWinGuildWarCurrency > 0);
        _reward.Say(false, text => KalnLocalization.GuildWars.BattlefieldSelection_LevelWidget_Reward(text, level.warWinGuildWarCurrency));
    }

    protected override void Build()
    {
        this.AsRow(16, "line").Padding = new(18, 18, 12, 12);
        _plate = Panel("plate.rare", this, Align.MiddleCenter, 0, 0, 92, 81).Flow();
        _number = Text("", "heading.center", _plate, Align.MiddleCenter, 0, 2, 88, 60, Align.MiddleCenter);
        _lock = Sign("lock", "muted", _plate, Align.MiddleCenter, 0, 2, 44);
        _name = Text("", "heading", this).Grow();
        _guilds = Fact.Create("flag", "muted+20", this);
        _score = Fact.Create("star", "gold", this);
        _reward = Fact.Create(RewardWidget.SignOf(ResourceType.guildWarCurrency), this);
        _reward.Explain("UI/ResourcesBar_GuildWarCurrency_Tooltip_Title", "UI/GuildWars_BattlefieldSelection_Reward_Text");
        this.Tap(() => _onClicked?.Invoke());
    }
}

/// <summary>Something that a guild needs for a battlefield, and whether it is there.</summary>
public sealed class GuildWarsBattlefieldConditionWidget : PoolableWidget
{
    private Image _mark = null!;
    private Localize _text = null!;

    /// <param name="canStillBeMet">Before the war begins.</param>
    public void Show(bool isMet, Action<Localize> write, bool canStillBeMet = false)
    {
        // canStillBeMet matters only for an unmet condition: a check if met, else a clock if there
        // is still time, else a cross. The colours follow the same order.
        _mark.Sprite = Theme.Icon(isMet ? "check" : canStillBeMet ? "clock" : "close");
        _mark.Color = Theme.Color(isMet ? "green+15" : canStillBeMet ? "gold" : "enemy+30");
        // The caller writes the text, since each condition has its own term and numbers.
        write(_text);
    }

    protected override void Build()
    {
        this.AsRow(12, "pill").Padding = new(16, 20, 8, 8);
        _mark = Sign("check", "green", this, 36);
        _text = Text("", "body", this).Grow().SceneObject.Add<Localize>();
    }
}

/// <summary>A zone of a battlefield. A tap tells how strong its defenders may be.</summary>
public sealed class GuildWarsBattlefieldLevelZoneWidget : PoolableWidget
{
    /// <summary>
    /// One star for each tier there is, so a new tier gets its star without a change here.
    /// </summary>
    private readonly Image[] _difficulty = new Image[Enum.GetValues<WarZoneTierType>().Length];
    private Image _sign = null!, _buff = null!, _downgrade = null!;
    private TextLabel _name = null!;
    private Action? _onClicked;

    /// <param name="buff">What the zone does for its side.</param>
    /// <param name="better">A battlefield that the guild could have, on which the zone counts for more.</param>
    public void Show(string visualId, WarZoneTierType tier, Dictionary<Rarity, int> caps, WarZoneBuffData? buff, int? better, ITooltipManager? tooltips)
    {
        // Null means that no better level is within reach. 0 is a level and shows the sign, too.
        _downgrade.SceneObject.SetActive(better != null);
        _sign.Sprite = Theme.Icon(GuildWarsWarZoneWidget.SignOf(visualId));
        _name.Say(KalnLocalization.GuildWars.WarZoneName, visualId);
        _buff.SceneObject.SetActive(buff != null);
        if (buff != null) _buff.Sprite = Theme.Icon(Art.IconArt.SignOf($"{buff.triggeredAbilityType}"));
        // The value of the tier serves as an index: value 2 lights the stars 0, 1 and 2, so three.
        // This needs tiers that count up from 0 without gaps.
        foreach (var (i, sign) in _difficulty.Index()) sign.SceneObject.SetActive(i <= (int)tier);
        // The rows are put together at the tap, from the values of this Show. The next Show
        // replaces them along with the callback.
        _onClicked = () =>
        {
            DynamicTooltipDefinition rows = new();
            rows.AddTitle(text => text.Show(
                "UI/GuildWars_BattlefieldSelection_Zone_Tooltip_Title", ("ZONE_NAME", HudTexts.Get(KalnLocalization.GuildWars.WarZoneNameTerm(visualId))),
                ("ZONE_TIER", HudTexts.Get(KalnLocalization.GuildWars.WarZoneTierTypeTerm(tier)))));
            if (caps.Count > 0) rows.AddSeparator().AddDescription(text => text.Show("UI/GuildWars_BattlefieldSelection_Zone_Tooltip_LineupRarityCaps_Headline"));
            // Sorted by rarity, because a dictionary promises no order.
            foreach (var (cap, amount) in caps.OrderBy(it => it.Key))
                rows.AddDescription(text => text.Show(
                    "UI/GuildWars_BattlefieldSelection_Zone_Tooltip_LineupRarityCaps_Entry", ("AMOUNT", amount), ("RARITY", HudTexts.Get(KalnLocalization.Ui.RarityNameTerm(cap)))));
            if (buff != null)
                rows.AddSeparator().AddSubtitle(KalnLocalization.GuildWars.Buff_Tooltip_Title_Source)
                    .AddDescription(text => KalnLocalization.Abilities.Name(text, $"{buff.triggeredAbilityType}", isReleased: true, isActive: false))
                    .AddInfo(text => GuildWarsCommandHelper.DescribeBuff(text, buff));
            // 0 has to be tested before the test for null, which it would pass as well. It gets a
            // text of its own about not taking part.
            if (better == 0) rows.AddSeparator().AddInfo(text => text.Show("UI/GuildWars_Battleselection_Downgrade_NoParticipation"));
            else if (better != null)
                rows.AddSeparator().AddInfo(text => text.Show("UI/GuildWars_BattlefieldSelection_Zone_Tooltip_Downgrade_Description", ("ZONE_TIER", KalnLocalization.GuildWars.WarZoneTierTypeTerm(tier))));
            tooltips?.ShowDynamicTooltip(SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
        };
    }

    protected override void Build()
    {
        this.AsRow(12, "pill").Padding = new(16, 20, 8, 8);
        _sign = Sign("shield", "own+35", this, 36);
        _name = Text("", "body", this).Grow();
        (_name.MinSize, _name.MaxSize) = (20, _name.FontSize);
        _buff = Sign("shield", "green+15", this, 28);
        _downgrade = Sign("down", "enemy+30", this, 28);
        var difficulty = Row(this, 2);
        for (var i = 0; i < _difficulty.Length; i++) _difficulty[i] = Sign("star", "gold", difficulty, 22);
        this.Tap(() => _onClicked?.Invoke());
    }
}
