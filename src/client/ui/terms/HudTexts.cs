using System.Text;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Texts of the battle's interface.</summary>
internal static class HudTexts
{
    public const string PlayerTurn = "UI/BattleHUD_TurnIndicator_Player", AllyTurn = "UI/BattleHUD_TurnIndicator_Ally", EnemyTurn = "UI/BattleHUD_TurnIndicator_Enemy",
        OpponentTurn = "UI/BattleHUD_TurnIndicator_Opponent";

    /// <summary>Before the first turn the player prepares.</summary>
    public static (string Term, string Color) Preparation => ("UI/BattleHUD_TurnIndicator_Preparation", "gold");

    /// <summary>Whose turn it is.</summary>
    /// <param name="people">Who plays here.</param>
    public static (string Term, string Color) Turn(EntityId player, bool isPlayedHere, bool isAlly, IReadOnlyList<EntityId> people) =>
        isPlayedHere ? (TurnOf(player, people), "gold") : isAlly ? (AllyTurn, "own+35") : (EnemyTurn, "enemy+35");

    /// <summary>Tells people who share a screen apart.</summary>
    private static string TurnOf(EntityId player, IReadOnlyList<EntityId> people) =>
        people.Count < 2 || !people.Contains(player) ? PlayerTurn : player == people[0] ? "UI/BattleHUD_TurnIndicator_Player1" : "UI/BattleHUD_TurnIndicator_Player2";

    /// <summary>The key's last part in words where there is no text.</summary>
    public static string Get(string term, params ReadOnlySpan<(string Name, string Value)> parameters)
    {
        if (!Terms.TryGet(term, out var text)) return Terms.Miss(term) ?? InWords(term[(term.LastIndexOf('/') + 1)..].Replace("_Name", "", StringComparison.Ordinal));
        foreach (var (name, value) in parameters)
            if (Terms.TryGetForNumber(term, name, value, out var variant)) text = variant;
        foreach (var (name, value) in parameters) text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        return text;
    }

    /// <summary>What an operation of <see cref="KalnLocalization"/> says, for whoever puts several texts together.</summary>
    public static string Get(Action<Localize> text)
    {
        SceneObject line = new("Words", typeof(TextLabel), typeof(Localize));
        text(line.Get<Localize>()!);
        var words = line.Get<TextLabel>()!.Text;
        EngineObject.DestroyNow(line);
        return words;
    }

    /// <inheritdoc cref="Get(Action{Localize})"/>
    public static string Get<T>(Action<Localize, T> text, T value) => Get(label => text(label, value));

    /// <inheritdoc cref="Get(Action{Localize})"/>
    public static string Get<T1, T2>(Action<Localize, T1, T2> text, T1 first, T2 second) => Get(label => text(label, first, second));

    public static string Range(int least, int most) => least >= most ? Numbers.Write(most) : $"{Numbers.Write(least)}–{Numbers.Write(most)}";

    /// <summary>For texts that number their parameters.</summary>
    public static string Format(string term, params object[] arguments) => KalnLocalization.Replace(Get(term), arguments)!;

    public static string AbilityName(IUnitAbility ability) =>
        ability.IsRegularAttack ? Get("UI/BattleHUD_Attack") : ability.IsRegularHeal ? Get("UI/BattleHUD_Heal") : ability.IsRegularRepair ? Get("UI/BattleHUD_Repair")
        : AbilityName(ability.Id);

    public static string AbilityName(string abilityId) =>
        Terms.TryGet($"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId)}_Name", out var name) ? name : InWords(abilityId.StartsWith("Env", StringComparison.Ordinal) ? abilityId[3..] : abilityId);

    /// <summary>The ability's text with the numbers of its level; only the numbers where there is no text.</summary>
    /// <param name="isEnemy">A hero's text may say "you"; an enemy with the same ability has one of its own then.</param>
    public static string AbilityDescription(IUnitAbility ability, bool isEnemy = false) => AbilityDescription(ability.Id, ability.AbilityConfiguration, isEnemy);

    /// <inheritdoc cref="AbilityDescription(IUnitAbility, bool)"/>
    public static string AbilityDescription(string abilityId, StatefulAbilityConfiguration configuration, bool isEnemy)
    {
        var numbers = configuration.GetAllVariablesForLevel();
        var term = $"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId)}";
        if (!Terms.TryGet(term + (isEnemy && Terms.Has(term + "_EnemyDescription") ? "_EnemyDescription" : "_CurrentLevelDescription"), out var text) || text.Length == 0)
            return string.Join("\n", numbers.Take(5).Select(number => Number(number.Key.ToString(), number.Value?.FirstOrDefault() ?? 0)));
        foreach (var (name, values) in numbers)
        {
            if (values == null) continue;
            text = text.Replace("{[" + name + "]}", Numbers.Write(values.FirstOrDefault()), StringComparison.Ordinal);
            // What hits several may have a number for each.
            for (var i = 0; i < values.Count; i++) text = text.Replace($"{{[{name}[{i}]]}}", Numbers.Write(values[i]), StringComparison.Ordinal);
        }
        foreach (var (name, value) in configuration.Constants) text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        return text;
    }

    /// <summary>Parts of an effect are called like the whole, and what has no name at all like the ability or trait that it comes from.</summary>
    public static string EffectName(EffectType effect, string? source = null)
    {
        var whole = effect.ToString().Split('_')[0];
        foreach (var term in (string[])[$"UnitEffects/{effect}", $"UnitEffects/{whole}", $"Abilities/{source}", $"Traits/{source}", $"Abilities/{whole}", $"Traits/{whole}"])
            if (Terms.TryGet(term + "_Name", out var name)) return name;
        return InWords(whole);
    }

    /// <summary>Its short name, else its name, else its id in words.</summary>
    public static string UnitName(IVisualUnitData unit) =>
        unit.ShortNameLocalizationKey is { } key && key != "Units/NotLocalized" && Terms.TryGet(key, out var name) ? name : UnitName(unit.UnitModel?.Id ?? "");

    /// <inheritdoc cref="UnitName(IVisualUnitData)"/>
    public static string UnitName(string unitId) => UnitNameTerm(unitId) is var term && Terms.TryGet(term, out var name) ? name : term;

    /// <summary>The term of its name, else that of whoever it looks like, or its id in words.</summary>
    public static string UnitNameTerm(string unitId)
    {
        var id = UnitNamingConventions.GetUnitIdForUniverse(unitId);
        var (plain, units) = (UnitNamingConventions.GetUnitIdWithoutLevel(unitId), Globals.Get()?.unitProgression);
        // The units of a single battle keep their own ids there, and only each of them knows whom it looks like.
        return Find(id) ?? Find(units?.GetVisualUnitId(plain)) ?? Find(units?.GetUnitOfAnyKind(plain)?.VisualId) ?? InWords(id);

        static string? Find(string? id) => Terms.Has($"Units/{id}_ShortName") ? $"Units/{id}_ShortName" : Terms.Has($"Units/{id}_Name") ? $"Units/{id}_Name" : null;
    }

    /// <summary>"extraDmgPct" and 20 read "Extra damage: 20%".</summary>
    private static string Number(string name, int value)
    {
        var words = InWords(name).ToLowerInvariant().Split(' ').Select(word => word switch { "dmg" => "damage", "hp" => "health", "min" => "least", "max" => "most", "nr" => "number of", _ => word });
        var text = string.Join(' ', words.Where(word => word != "pct"));
        return $"{char.ToUpperInvariant(text[0])}{text[1..]}: {value}{(name.Contains("pct", StringComparison.OrdinalIgnoreCase) ? "%" : "")}";
    }

    private static string InWords(string name)
    {
        StringBuilder words = new();
        for (var i = 0; i < name.Length; i++)
        {
            // After a capital or a digit a word begins only where small letters follow: "Have A Refill", "RK36 Sniper".
            if (char.IsUpper(name[i]) && words.Length > 0 && words[^1] != ' ' && (char.IsLower(words[^1]) || i + 1 < name.Length && char.IsLower(name[i + 1]))) words.Append(' ');
            words.Append(name[i] == '_' ? ' ' : name[i]);
        }
        return words.ToString();
    }
}
