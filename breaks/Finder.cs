/*
 * Walks the syntax tree of one C# file and collects a Change for each small mistake that would
 * alter what the program does. Visit drops what isn't wanted, together with all below it, and
 * passes the rest to the Look methods, which report through Add. Texts and enum members are only
 * gathered on the way, because their replacement is another one from the same file; Find pairs
 * them after the walk. The tree itself stays as it is: a Change holds the node and what could
 * stand there. Use one Finder for one call of Find, since its lists only grow.
 */
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using static Microsoft.CodeAnalysis.CSharp.SyntaxFactory;

namespace Kaln.Breaks;

/// <summary>
/// Finds where a person could make a mistake that a player could feel. What nobody plays is left out: logs, faults, comparisons of objects,
/// and what mostly says where something lies on the screen: numbers with a fraction, and the engine's kinds.
/// </summary>
internal sealed class Finder(SemanticModel model, string file, Func<int, bool> isWanted) : CSharpSyntaxWalker
{
    /// <summary>
    /// Compared by name alone: a method with such a name is skipped with its whole body, whatever
    /// its class.
    /// </summary>
    private static readonly HashSet<string> _dullMembers = ["Equals", "GetHashCode", "ToString", "CompareTo", "Compare", "Dispose", "Finalize"];

    /// <summary>
    /// Looked up by the name of the called method, without asking which type it belongs to, so
    /// methods of our own with these names are swapped too.
    /// </summary>
    private static readonly Dictionary<string, string> _opposites = new()
    {
        ["OrderBy"] = "OrderByDescending", ["OrderByDescending"] = "OrderBy", ["ThenBy"] = "ThenByDescending", ["ThenByDescending"] = "ThenBy",
        ["Min"] = "Max", ["Max"] = "Min", ["MinBy"] = "MaxBy", ["MaxBy"] = "MinBy", ["First"] = "Last", ["FirstOrDefault"] = "LastOrDefault", ["Last"] = "First", ["LastOrDefault"] = "FirstOrDefault",
        ["Any"] = "All", ["All"] = "Any", ["Take"] = "Skip", ["Skip"] = "Take", ["Floor"] = "Ceiling", ["Ceiling"] = "Floor", ["Ceil"] = "Floor",
    };

    /// <summary>
    /// Full names with global:: and the question marks of nullable types, so that a type written
    /// into a change doesn't depend on the usings of the file.
    /// </summary>
    private static readonly SymbolDisplayFormat _fullNames = SymbolDisplayFormat.FullyQualifiedFormat.AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    /// <summary>Texts that stand in the same place of the same call, such as names of colours: one of them is easily taken for another.</summary>
    private readonly Dictionary<(ISymbol Method, string Parameter), List<LiteralExpressionSyntax>> _texts = new(new ByMethod());

    /// <summary>Kinds that this file names.</summary>
    private readonly Dictionary<ITypeSymbol, List<MemberAccessExpressionSyntax>> _members = new(SymbolEqualityComparer.Default);

    private readonly List<Change> _found = [];

    public List<Change> Find()
    {
        Visit(model.SyntaxTree.GetRoot());
        // Each text becomes the next different one further down, or else the first different one
        // from the top. With red, blue, red, the first red becomes blue, blue becomes red, and the
        // last red finds nothing after it and becomes blue. If all are the same there is no other,
        // and AddOther drops it.
        foreach (var texts in _texts.Values)
            foreach (var it in texts) AddOther(it, texts.Find(other => other.SpanStart > it.SpanStart && other.Token.ValueText != it.Token.ValueText) ?? texts.Find(other => other.Token.ValueText != it.Token.ValueText));
        // The same for enum members, grouped by their enum, so that the replacement has the right
        // type.
        foreach (var members in _members.Values)
            foreach (var it in members) AddOther(it, members.Find(other => other.SpanStart > it.SpanStart && other.Name.Identifier.Text != it.Name.Identifier.Text) ?? members.Find(other => other.Name.Identifier.Text != it.Name.Identifier.Text));
        return _found;
    }

    private void AddOther(ExpressionSyntax it, ExpressionSyntax? other)
    {
        if (other == null) return;
        Add(it, Form.Other, $"{Short(it)} became {Short(other)}{Around(it)}", other.WithoutTrivia());
    }

    private void Add(SyntaxNode node, Form form, string text, SyntaxNode? other = null)
    {
        Change change = new(node, form, text, other) { File = file };
        // Only the line where the node begins is asked about. A long statement that begins on an
        // unwanted line is dropped, even if it reaches a wanted one.
        if (isWanted(change.Line)) _found.Add(change);
    }

    private static string Short(SyntaxNode node)
    {
        // Runs of white space become one space, so code over several lines fits into one. Beyond
        // 100 characters the first 60 and the last 35 are kept.
        var text = string.Join(' ', node.ToString().Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
        return text.Length <= 100 ? text : text[..60] + " … " + text[^35..];
    }

    /// <summary>
    /// Returning early leaves out the node and all below it. Whatever reaches the end has its
    /// children visited through this method again.
    /// </summary>
    public override void Visit(SyntaxNode? node)
    {
        switch (node)
        {
            // Simple names count as types in Roslyn but also stand for variables in expressions,
            // so they have to be let through.
            case null or AttributeListSyntax or ParameterSyntax or EnumMemberDeclarationSyntax or SwitchLabelSyntax or PatternSyntax or ThrowStatementSyntax or ThrowExpressionSyntax or BaseListSyntax or TypeSyntax and not SimpleNameSyntax:
            case LocalDeclarationStatementSyntax { IsConst: true }:
            case MethodDeclarationSyntax method when _dullMembers.Contains(method.Identifier.Text):
            case OperatorDeclarationSyntax { OperatorToken.RawKind: (int)SyntaxKind.EqualsEqualsToken or (int)SyntaxKind.ExclamationEqualsToken }:
            case InvocationExpressionSyntax call when IsDull(call):
            case ClassDeclarationSyntax type when IsForDevelopers(type):
            // Such an if only guards against a fault, so its condition is left out as well. One
            // with an else is looked at.
            case IfStatementSyntax { Else: null, Statement: ThrowStatementSyntax or BlockSyntax { Statements: [ThrowStatementSyntax] } }:
                return;
            case FieldDeclarationSyntax field when field.Modifiers.Any(SyntaxKind.ConstKeyword):
                // Only a single constant with a plain int literal is changed: 15 becomes 16, while
                // -1, 1 << 4 or two constants in one declaration are passed over. The walk ends
                // here, so the literal isn't reported a second time by LookAtLiteral.
                if (field.Declaration.Variables is [{ Initializer.Value: LiteralExpressionSyntax { Token.Value: int number } }])
                    Add(field, Form.Constant, $"{field.Declaration.Variables[0].Identifier.Text} became {number + 1}", Number(number + 1));
                return;
        }
        // What is set is no condition.
        if (node is AssignmentExpressionSyntax { Left: TupleExpressionSyntax } tuples)
        {
            Visit(tuples.Right);
            return;
        }
        // A discard arm and a default section stay, because the values of a left-out case need
        // somewhere to go. A section with several labels isn't taken either, as the pattern asks
        // for exactly one.
        if (node is ExpressionSyntax expression) Look(expression);
        else if (node is ExpressionStatementSyntax statement) LookAtStatement(statement);
        else if (node is SwitchExpressionArmSyntax { Pattern: not DiscardPatternSyntax } arm) Add(arm, Form.CaseLeftOut, $"left out: {Short(arm)}");
        else if (node is SwitchSectionSyntax { Labels: [CaseSwitchLabelSyntax or CasePatternSwitchLabelSyntax] } section) Add(section, Form.CaseLeftOut, $"left out: {Short(section)}");
        else if (node is ArrowExpressionClauseSyntax arrow && DoesOnly(arrow)) LookAtDeed(arrow.Parent!, arrow.Expression);
        base.Visit(node);
    }

    private bool IsForDevelopers(ClassDeclarationSyntax type)
    {
        // Begins with the class itself and climbs its base classes, so anything derived from
        // GalleryPage is skipped, however far down.
        for (var at = model.GetDeclaredSymbol(type); at != null; at = at.BaseType)
            if (at.Name == "GalleryPage") return true;
        return false;
    }

    private static bool IsDull(InvocationExpressionSyntax call)
    {
        // Goes from the end of a chain of calls to its beginning. In _log.For(x).Write() it meets
        // Write, then For, then _log, which makes the whole call dull.
        for (var at = call.Expression; ; at = at is MemberAccessExpressionSyntax member ? member.Expression : ((InvocationExpressionSyntax)at).Expression)
        {
            var name = at switch { MemberAccessExpressionSyntax { Name: var end } => end.Identifier.Text, SimpleNameSyntax simple => simple.Identifier.Text, _ => "" };
            // The list pattern wants a capital after Log, so LogError is dull and Login isn't.
            if (name is "nameof" or "Log" or "Logger" or "QMLogger" or "_log" or "_logger" or "Debug" or ['L', 'o', 'g', >= 'A' and <= 'Z', ..] || name.StartsWith("ThrowIf", StringComparison.Ordinal)) return true;
            // The cast in the loop's header relies on this: only member accesses and calls go on
            // to the next round.
            if (at is not (MemberAccessExpressionSyntax or InvocationExpressionSyntax)) return false;
        }
    }

    private void Look(ExpressionSyntax it)
    {
        // One expression can give several changes. For whole numbers, a < b in an if is reported
        // as always holding, as never holding and with its border moved.
        if (IsCondition(it)) LookAtCondition(it);
        switch (it)
        {
            case BinaryExpressionSyntax binary: LookAtBinary(binary); break;
            case LiteralExpressionSyntax literal: LookAtLiteral(literal); break;
            case InvocationExpressionSyntax { Expression: MemberAccessExpressionSyntax member } call when _opposites.TryGetValue(member.Name.Identifier.Text, out var opposite):
                // After ?. it can't stand alone.
                ExpressionSyntax whole = call;
                while (First(whole) is MemberBindingExpressionSyntax or ElementBindingExpressionSyntax) whole = whole.Ancestors().OfType<ConditionalAccessExpressionSyntax>().First();
                // In a?.Items.First() the call itself is only .Items.First(), so the whole
                // a?.Items.First() is replaced, with Last in it. ReplaceNode returns a copy, and
                // the name keeps its type arguments.
                Add(whole, Form.Other, $"{opposite} in place of {member.Name.Identifier.Text}: {Short(call)}", whole.ReplaceNode(member.Name, member.Name.WithIdentifier(Identifier(opposite))).WithoutTrivia());
                break;
            // Members are gathered here and not yet added, because the others in the file aren't
            // known before the walk is over.
            case MemberAccessExpressionSyntax member when model.GetSymbolInfo(member).Symbol is IFieldSymbol { ContainingType: { TypeKind: TypeKind.Enum, ContainingNamespace.Name: not "Engine" } } kind:
                if (!_members.TryGetValue(kind.ContainingType, out var members)) _members[kind.ContainingType] = members = [];
                members.Add(member);
                break;
            // An expression without a result does the work of a statement, so the lambda can be
            // emptied like a method. Lambdas with a block are covered by the statements inside.
            case LambdaExpressionSyntax { ExpressionBody: { } body } lambda when model.GetSymbolInfo(lambda).Symbol is IMethodSymbol { ReturnsVoid: true, IsAsync: false }: LookAtDeed(lambda, body); break;
            // A list with a single element is left alone. The type of an entry goes along with the
            // change.
            case CollectionExpressionSyntax { Elements.Count: > 1 } list when EntryOf(model.GetTypeInfo(list).ConvertedType) is { } type:
                foreach (var entry in list.Elements.OfType<ExpressionElementSyntax>()) Add(entry, Form.EntryLeftOut, $"left out: {Short(entry)}", type);
                break;
        }
    }

    /// <summary>What a chain of calls begins with.</summary>
    private static ExpressionSyntax First(ExpressionSyntax it) => it switch
    {
        InvocationExpressionSyntax call => First(call.Expression),
        MemberAccessExpressionSyntax member => First(member.Expression),
        ElementAccessExpressionSyntax element => First(element.Expression),
        ConditionalAccessExpressionSyntax access => First(access.Expression),
        PostfixUnaryExpressionSyntax unary => First(unary.Operand),
        _ => it,
    };

    private static TypeSyntax? EntryOf(ITypeSymbol? list)
    {
        // Takes arrays of one dimension and types with exactly one type argument: HashSet<int>
        // gives int, while a dictionary with its two gives null and is passed over.
        var entry = list switch { IArrayTypeSymbol { Rank: 1 } array => array.ElementType, INamedTypeSymbol { TypeArguments: [var only] } => only, _ => null };
        return entry == null ? null : ParseTypeName(entry.ToDisplayString(_fullNames));
    }

    /// <summary>What an if or a button asks, the parts of it, and all that is answered with yes or no. Loops are left out: most would never end.</summary>
    private bool IsCondition(ExpressionSyntax it)
    {
        // What stands in parentheses is visited by itself, so taking the parentheses too would
        // report it twice. Literals are left to LookAtLiteral.
        if (it is LiteralExpressionSyntax or ParenthesizedExpressionSyntax or AssignmentExpressionSyntax or LambdaExpressionSyntax) return false;
        var whole = it.Parent;
        while (whole is ExpressionSyntax and not LambdaExpressionSyntax) whole = whole.Parent;
        if (whole is WhileStatementSyntax or DoStatementSyntax or ForStatementSyntax) return false;
        var parent = it.Parent;
        while (parent is ParenthesizedExpressionSyntax) parent = parent.Parent;
        // Parts of && and ||, and what an if or ?: asks, count without a look at their type.
        // Elsewhere the type has to be bool. Arguments with ref, out or in are excluded, as a
        // plain value can't always take their place.
        return parent switch
        {
            IfStatementSyntax condition => condition.Condition.Contains(it),
            ConditionalExpressionSyntax choice when choice.Condition.Contains(it) => true,
            BinaryExpressionSyntax { RawKind: (int)SyntaxKind.LogicalAndExpression or (int)SyntaxKind.LogicalOrExpression } => true,
            ReturnStatementSyntax or ArrowExpressionClauseSyntax or ArgumentSyntax { RefKindKeyword.RawKind: 0 } or EqualsValueClauseSyntax or LambdaExpressionSyntax or ConditionalExpressionSyntax or WhenClauseSyntax => IsYesOrNo(it),
            AssignmentExpressionSyntax assignment => assignment.Right.Contains(it) && IsYesOrNo(it),
            _ => false,
        };
    }

    /// <summary>
    /// Both types have to be bool, so a bool that is passed as bool? or object isn't taken.
    /// </summary>
    private bool IsYesOrNo(ExpressionSyntax it) => model.GetTypeInfo(it) is { Type.SpecialType: SpecialType.System_Boolean, ConvertedType.SpecialType: SpecialType.System_Boolean };

    private void LookAtCondition(ExpressionSyntax it)
    {
        // What is left after one part of several is left out.
        var parent = it.Parent;
        while (parent is ParenthesizedExpressionSyntax) parent = parent.Parent;
        bool isAnd = parent.IsKind(SyntaxKind.LogicalAndExpression), isOr = parent.IsKind(SyntaxKind.LogicalOrExpression);
        // Leaving out a part of && means that it is true, and a part of || that it is false. For
        // if (a && b) this gives three changes: the whole never holds, a is left out, b is left
        // out. For if (a || b), the whole always holds, and each part is left out. In a || b || c
        // the inner a || b gives nothing of its own, so no change comes twice.
        bool canHold = !isOr && !it.IsKind(SyntaxKind.LogicalAndExpression), canFail = !isAnd && !it.IsKind(SyntaxKind.LogicalOrExpression);
        // Where a pattern names something, that must be there afterwards.
        if (Parts(it).Any(at => at is SingleVariableDesignationSyntax { Parent: PatternSyntax }) || it is BinaryExpressionSyntax && Parts(it).Any(at => at is DeclarationExpressionSyntax))
        {
            // After if (x is not Foo foo) return; the code that follows needs foo, so the
            // condition may not be made to fail. In if (x is Foo foo) the body needs it, so there
            // it may not be made to hold.
            var isDenied = it is PrefixUnaryExpressionSyntax or IsPatternExpressionSyntax { Pattern: UnaryPatternSyntax } or BinaryExpressionSyntax { RawKind: (int)SyntaxKind.LogicalOrExpression };
            if (isDenied) canFail = false;
            else canHold = false;
        }
        // Most that could be missing never is, and otherwise the game would fail.
        switch (it)
        {
            case BinaryExpressionSyntax { RawKind: (int)SyntaxKind.NotEqualsExpression, Right.RawKind: (int)SyntaxKind.NullLiteralExpression } or IsPatternExpressionSyntax { Pattern: UnaryPatternSyntax { Pattern: ConstantPatternSyntax { Expression.RawKind: (int)SyntaxKind.NullLiteralExpression } } }:
                canHold = false;
                break;
            case BinaryExpressionSyntax { RawKind: (int)SyntaxKind.EqualsExpression, Right.RawKind: (int)SyntaxKind.NullLiteralExpression } or IsPatternExpressionSyntax { Pattern: ConstantPatternSyntax { Expression.RawKind: (int)SyntaxKind.NullLiteralExpression } }:
                canFail = false;
                break;
        }
        // Both may be ruled out by now. In x != null && y, the first part can't fail because it
        // belongs to &&, and can't hold because it asks about null, so it gives no change.
        if (canHold) Add(it, Form.True, $"{(isAnd ? "left out of several conditions" : "always holds")}: {Short(it)}{Around(it)}");
        if (canFail) Add(it, Form.False, $"{(isOr ? "left out of several conditions" : "never holds")}: {Short(it)}{Around(it)}");
    }

    /// <summary>
    /// Everything below the node, without the node itself. A lambda is listed but not entered,
    /// since what it calls or declares doesn't happen here.
    /// </summary>
    internal static IEnumerable<SyntaxNode> Parts(SyntaxNode it) => it.DescendantNodes(at => at is not LambdaExpressionSyntax);

    private void LookAtBinary(BinaryExpressionSyntax it)
    {
        // Comparisons gain or lose their border, plus and minus change places, and a division
        // becomes a multiplication. A multiplication keeps its kind and is marked by the token
        // None. Other operators give the default and are ignored.
        var (kind, token) = it.Kind() switch
        {
            SyntaxKind.LessThanExpression => (SyntaxKind.LessThanOrEqualExpression, SyntaxKind.LessThanEqualsToken),
            SyntaxKind.LessThanOrEqualExpression => (SyntaxKind.LessThanExpression, SyntaxKind.LessThanToken),
            SyntaxKind.GreaterThanExpression => (SyntaxKind.GreaterThanOrEqualExpression, SyntaxKind.GreaterThanEqualsToken),
            SyntaxKind.GreaterThanOrEqualExpression => (SyntaxKind.GreaterThanExpression, SyntaxKind.GreaterThanToken),
            SyntaxKind.AddExpression => (SyntaxKind.SubtractExpression, SyntaxKind.MinusToken),
            SyntaxKind.SubtractExpression => (SyntaxKind.AddExpression, SyntaxKind.PlusToken),
            SyntaxKind.DivideExpression => (SyntaxKind.MultiplyExpression, SyntaxKind.AsteriskToken),
            SyntaxKind.MultiplyExpression => (SyntaxKind.MultiplyExpression, SyntaxKind.None),
            _ => default,
        };
        // The left side counts after its conversion, so an int added to a float is skipped, and so
        // is joining text. An expression that is itself the condition of a for or while is skipped
        // too, as the loop might not end.
        if (kind == default || !IsExact(model.GetTypeInfo(it.Left).ConvertedType) || it.Parent is ForStatementSyntax or WhileStatementSyntax) return;
        // The factor is forgotten.
        if (token == SyntaxKind.None)
        {
            // health * 2 becomes health: the left factor stays.
            AddOther(it, it.Left);
            return;
        }
        var other = BinaryExpression(kind, it.Left, Token(token).WithTriviaFrom(it.OperatorToken), it.Right);
        // It makes a difference only where both are the same, and that can be asked if asking changes nothing.
        var isBorder = kind is SyntaxKind.LessThanExpression or SyntaxKind.LessThanOrEqualExpression or SyntaxKind.GreaterThanExpression or SyntaxKind.GreaterThanOrEqualExpression;
        // hp < 10 and hp <= 10 differ only at hp == 10, so that test is stored in place of the
        // changed comparison. Calls, assignments, ++, await and new names in the operands rule it
        // out, and then the comparison is replaced as a whole. The same goes for any prefix
        // operator, even the minus of -1, while x! is let through, as it does nothing at run time.
        if (isBorder && !Parts(it).Any(at => at is InvocationExpressionSyntax or AssignmentExpressionSyntax or PostfixUnaryExpressionSyntax { RawKind: not (int)SyntaxKind.SuppressNullableWarningExpression } or PrefixUnaryExpressionSyntax or AwaitExpressionSyntax or SingleVariableDesignationSyntax))
            Add(it, Form.Border, $"{Short(it)} became {Short(other)}", BinaryExpression(SyntaxKind.EqualsExpression, it.Left.WithoutTrivia(), it.Right.WithoutTrivia()));
        else AddOther(it, other);
    }

    /// <summary>Whole numbers, those of battles, and times.</summary>
    private static bool IsExact(ITypeSymbol? type) =>
        type is { SpecialType: >= SpecialType.System_SByte and <= SpecialType.System_Decimal or SpecialType.System_DateTime } or { Name: "Fix64" or "TimeSpan" or "DateTimeOffset", TypeKind: TypeKind.Struct };

    private static LiteralExpressionSyntax Number(int number) => LiteralExpression(SyntaxKind.NumericLiteralExpression, Literal(number));

    private void LookAtLiteral(LiteralExpressionSyntax it)
    {
        switch (it.Token.Value)
        {
            // IsCondition passes over literals, so true and false are reversed here, where they
            // are passed, set or returned.
            case bool isTrue when it.Parent is ArgumentSyntax or AssignmentExpressionSyntax or EqualsValueClauseSyntax or ReturnStatementSyntax or ArrowExpressionClauseSyntax or LambdaExpressionSyntax or ConditionalExpressionSyntax:
                AddOther(it, LiteralExpression(isTrue ? SyntaxKind.FalseLiteralExpression : SyntaxKind.TrueLiteralExpression));
                break;
            // The largest int is left out because adding 1 would overflow. A literal that becomes
            // a float or an enum value is passed over.
            case int number when number != int.MaxValue && model.GetTypeInfo(it) is { ConvertedType: { } type } && (IsExact(type) || type.SpecialType == SpecialType.System_Object):
                ExpressionSyntax changed = Number(number + 1);
                // Keeps the type that the old literal was converted to: 5 as a long becomes
                // (long)6. Types without a SpecialType, such as Fix64, get no cast and rely on
                // their own conversion from int.
                if (type.SpecialType is not (SpecialType.System_Int32 or SpecialType.System_Object or SpecialType.None)) changed = CastExpression(ParseTypeName(type.ToDisplayString(_fullNames)), changed);
                AddOther(it, changed);
                break;
            case string text when text != "" && it.Parent is ArgumentSyntax { Parent: ArgumentListSyntax { Parent: ExpressionSyntax call } list } argument && model.GetSymbolInfo(call).Symbol is IMethodSymbol method:
                // Arguments beyond the last parameter belong to a params array, so the index is
                // held at the last one. With two parameters, the third and the fourth argument
                // both count for the second.
                var parameter = argument.NameColon?.Name.Identifier.Text ?? method.Parameters[Math.Min(list.Arguments.IndexOf(argument), method.Parameters.Length - 1)].Name;
                // These names are compared exactly, so a parameter called fileName isn't skipped.
                if (parameter is "name" or "id" or "path" or "file" or "prefix" or "separator" or "format") break;
                // The original definition brings calls of one generic method together, whatever
                // their type arguments are.
                var key = (method.OriginalDefinition, parameter);
                if (!_texts.TryGetValue(key, out var texts)) _texts[key] = texts = [];
                texts.Add(it);
                break;
        }
    }

    /// <summary>Of something short, enough to see which one of the line it is.</summary>
    private static string Around(SyntaxNode it)
    {
        // Climbs until the text has 40 characters or the expression ends. The 5 in x = Math.Max(a,
        // 5); is shown in x = Math.Max(a, 5). The result is empty if there is nothing to climb.
        var whole = it;
        while (whole.Span.Length < 40 && whole.Parent is ExpressionSyntax or ArgumentSyntax or ArgumentListSyntax or EqualsValueClauseSyntax or VariableDeclaratorSyntax) whole = whole.Parent;
        return whole == it ? "" : $" in {Short(whole)}";
    }

    private void LookAtStatement(ExpressionStatementSyntax it)
    {
        if (it.Expression is InvocationExpressionSyntax call && IsDull(call)) return;
        // Without such a statement, a name or an out variable that later code uses would be
        // missing or unset, and the result wouldn't compile.
        if (Parts(it).Any(at => at is SingleVariableDesignationSyntax or ArgumentSyntax { RefKindKeyword.RawKind: (int)SyntaxKind.OutKeyword })) return;
        if (it.Expression is AssignmentExpressionSyntax assignment)
        {
            // Locals have to be set, and whoever forgets what a constructor sets learns it at once.
            if (assignment.Left is TupleExpressionSyntax or DeclarationExpressionSyntax || model.GetSymbolInfo(assignment.Left).Symbol is null or IDiscardSymbol) return;
            // A plain assignment to a local or parameter stays, and so does one in a constructor.
            // Inside for, while and do, += stays for them too, as it may be what ends the loop. So
            // total += x is left out in a foreach but not in a while, and Health = 5 on a field is
            // left out in both, unless a constructor does it.
            if ((assignment.IsKind(SyntaxKind.SimpleAssignmentExpression) || IsInLoop(it)) && (model.GetSymbolInfo(assignment.Left).Symbol is ILocalSymbol or IParameterSymbol || it.FirstAncestorOrSelf<BaseMethodDeclarationSyntax>() is ConstructorDeclarationSyntax)) return;
        }
        else if (it.Expression is PostfixUnaryExpressionSyntax or PrefixUnaryExpressionSyntax && IsInLoop(it)) return;
        Add(it, Form.LeftOut, $"left out: {Short(it)}");
    }

    /// <summary>It may never end.</summary>
    private static bool IsInLoop(SyntaxNode it) => it.Ancestors().TakeWhile(at => at is not (LambdaExpressionSyntax or MemberDeclarationSyntax)).Any(at => at is WhileStatementSyntax or DoStatementSyntax or ForStatementSyntax);

    /// <summary>
    /// Only a body without a result can be emptied. With an out parameter that would leave it
    /// unset, and an init accessor is treated like a constructor. A method that returns a Task
    /// doesn't count, since the return type has to be void.
    /// </summary>
    internal static bool DoesOnly(ArrowExpressionClauseSyntax it) => it.Parent switch
    {
        BaseMethodDeclarationSyntax method when method.ParameterList.Parameters.Any(parameter => parameter.Modifiers.Any(SyntaxKind.OutKeyword)) => false,
        MethodDeclarationSyntax method => method.ReturnType is PredefinedTypeSyntax { Keyword.RawKind: (int)SyntaxKind.VoidKeyword },
        LocalFunctionStatementSyntax function => function.ReturnType is PredefinedTypeSyntax { Keyword.RawKind: (int)SyntaxKind.VoidKeyword },
        AccessorDeclarationSyntax accessor => !accessor.IsKind(SyntaxKind.GetAccessorDeclaration) && !accessor.IsKind(SyntaxKind.InitAccessorDeclaration),
        _ => false,
    };

    private void LookAtDeed(SyntaxNode whole, ExpressionSyntax deed)
    {
        // The change names the whole method, accessor or lambda and not just its expression,
        // because the body as a whole is emptied.
        if (deed is not ThrowExpressionSyntax && !(deed is InvocationExpressionSyntax call && IsDull(call))) Add(whole, Form.LeftOut, $"left out: {Short(deed)}");
    }

    private sealed class ByMethod : IEqualityComparer<(ISymbol Method, string Parameter)>
    {
        /// <summary>
        /// Symbols are compared with Roslyn's own comparer, the one that GetHashCode uses below.
        /// The two have to agree, or equal keys would end up in different lists.
        /// </summary>
        public bool Equals((ISymbol Method, string Parameter) one, (ISymbol Method, string Parameter) other) => one.Parameter == other.Parameter && SymbolEqualityComparer.Default.Equals(one.Method, other.Method);

        public int GetHashCode((ISymbol Method, string Parameter) it) => HashCode.Combine(SymbolEqualityComparer.Default.GetHashCode(it.Method), it.Parameter);
    }
}
