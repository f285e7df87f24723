/*
 * Builds one syntax tree that holds the given changes together, while Switch.On decides at run
 * time which takes effect. Visit rewrites the children of a node first and then wraps the result
 * in the changes of that node, so these must belong to the very tree that is visited. What it
 * wraps is annotated with the number of the change, by which Project tells what to blame for a
 * compile error.
 */
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using static Microsoft.CodeAnalysis.CSharp.SyntaxFactory;

namespace Kaln.Breaks;

/// <summary>Puts all changes into one file, each behind its switch. The tree is compiled as it is, so spaces don't matter.</summary>
internal sealed class Rewriter(ILookup<SyntaxNode, Change> changes) : CSharpSyntaxRewriter
{
    public const string Mark = "change";

    public override SyntaxNode? Visit(SyntaxNode? node)
    {
        var result = base.Visit(node);
        // The lookup goes by the node as it was, while the result may already hold changes further
        // in. Two changes of one node nest: with 3 as True and 4 as False, a becomes in effect (a
        // || On(3)) && !On(4).
        if (node != null && result != null)
            foreach (var change in changes[node]) result = Switchable(change, result).WithAdditionalAnnotations(new SyntaxAnnotation(Mark, $"{change.Id}"));
        return result;
    }

    private static SyntaxNode Switchable(Change change, SyntaxNode it)
    {
        var isOn = ParseExpression($"global::Kaln.Breaks.Switch.On({change.Id})");
        var isOff = PrefixUnaryExpression(SyntaxKind.LogicalNotExpression, isOn);
        switch (change.Form)
        {
            // The switch comes last: it is asked only where it makes a difference.
            case Form.True: return Either(SyntaxKind.LogicalOrExpression, it, isOn);
            case Form.False: return Either(SyntaxKind.LogicalAndExpression, it, isOff);
            // Other tells when the outcome is to differ. If it is a == b, then a < b acts as a <=
            // b while the change is on, and a <= b acts as a < b.
            case Form.Border:
                var isThere = BinaryExpression(SyntaxKind.LogicalAndExpression, Inner((ExpressionSyntax)change.Other!), isOn);
                return change.Node.Kind() is SyntaxKind.LessThanExpression or SyntaxKind.GreaterThanExpression
                    ? Either(SyntaxKind.LogicalOrExpression, it, isThere)
                    : Either(SyntaxKind.LogicalAndExpression, it, PrefixUnaryExpression(SyntaxKind.LogicalNotExpression, Inner(isThere)));
            case Form.Other: return ParenthesizedExpression(ConditionalExpression(isOn, Inner((ExpressionSyntax)change.Other!), Inner((ExpressionSyntax)it))).WithTriviaFrom(it);
            case Form.EntryLeftOut:
                // ..(isOn ? [] : (Entry[])[it])
                ExpressionSyntax all = CastExpression(ArrayType((TypeSyntax)change.Other!, [ArrayRankSpecifier([OmittedArraySizeExpression()])]), CollectionExpression([(CollectionElementSyntax)it.WithoutTrivia()]));
                // An empty [] has no type of its own, so the cast gives the conditional one.
                return SpreadElement(ParenthesizedExpression(ConditionalExpression(isOn, CollectionExpression(), all))).WithTriviaFrom(it);
            // The arm "1 => a" becomes "1 when !On(8) => a", so while the change is on, the value
            // goes on to the arms below.
            case Form.CaseLeftOut when it is SwitchExpressionArmSyntax arm: return arm.WithWhenClause(When(isOff, arm.WhenClause));
            case Form.CaseLeftOut:
                var section = (SwitchSectionSyntax)it;
                // A plain label can't hold a condition, so "case 3:" becomes the pattern label
                // "case 3 when !On(9):".
                SwitchLabelSyntax label = section.Labels[0] switch
                {
                    CasePatternSwitchLabelSyntax pattern => pattern.WithWhenClause(When(isOff, pattern.WhenClause)),
                    CaseSwitchLabelSyntax value => CasePatternSwitchLabel(ConstantPattern(value.Value), When(isOff, null), value.ColonToken),
                    var other => other,
                };
                return section.WithLabels([label]);
            case Form.Constant:
                var field = (FieldDeclarationSyntax)it;
                var name = field.Declaration.Variables[0];
                var value2 = ConditionalExpression(isOn, (ExpressionSyntax)change.Other!, name.Initializer!.Value);
                // The compiler copies the value of a const into its uses, where no switch could
                // act. As a static property, "const int N = 5" asks the switch at each use.
                return PropertyDeclaration(field.AttributeLists, TokenList(field.Modifiers.Select(modifier => modifier.IsKind(SyntaxKind.ConstKeyword) ? Token(SyntaxKind.StaticKeyword) : modifier)),
                    field.Declaration.Type, null, name.Identifier, null, ArrowExpressionClause(value2), null, Token(SyntaxKind.SemicolonToken));
            default: return LeaveOut(isOff, it, change.Other as StatementSyntax);
        }
    }

    private static SyntaxNode LeaveOut(ExpressionSyntax isOff, SyntaxNode it, StatementSyntax? other)
    {
        // A block serves both as a statement and as a body. Names that the deed declares end with
        // it, so code further down can't use them.
        BlockSyntax Unless(StatementSyntax deed) => Block(IfStatement(isOff, deed, other == null ? null : ElseClause(other)));
        BlockSyntax Body(ExpressionSyntax deed) => Unless(ExpressionStatement(deed.WithoutTrivia()));
        // A local function is a statement too, so the first case has to exclude it. Expression
        // bodies become blocks that return nothing, which suits only those run for their effect.
        return it switch
        {
            StatementSyntax statement and not LocalFunctionStatementSyntax => Unless(statement.WithoutTrivia()).WithTriviaFrom(it),
            LambdaExpressionSyntax lambda => lambda.WithExpressionBody(null).WithBlock(Body(lambda.ExpressionBody!)),
            LocalFunctionStatementSyntax function => function.WithExpressionBody(null).WithSemicolonToken(default).WithBody(Body(function.ExpressionBody!.Expression)),
            MethodDeclarationSyntax method => method.WithExpressionBody(null).WithSemicolonToken(default).WithBody(Body(method.ExpressionBody!.Expression)),
            AccessorDeclarationSyntax accessor => accessor.WithExpressionBody(null).WithSemicolonToken(default).WithBody(Body(accessor.ExpressionBody!.Expression)),
            _ => throw new InvalidOperationException($"cannot leave out: {it}"),
        };
    }

    private static ExpressionSyntax Inner(ExpressionSyntax it) => ParenthesizedExpression(it.WithoutTrivia());

    private static ExpressionSyntax Either(SyntaxKind kind, SyntaxNode it, ExpressionSyntax other) => ParenthesizedExpression(BinaryExpression(kind, Inner((ExpressionSyntax)it), other)).WithTriviaFrom(it);

    /// <summary>
    /// The switch is asked first, so the former condition is not evaluated for a case that is left
    /// out.
    /// </summary>
    private static WhenClauseSyntax When(ExpressionSyntax isOff, WhenClauseSyntax? former) => WhenClause(former == null ? isOff : BinaryExpression(SyntaxKind.LogicalAndExpression, isOff, Inner(former.Condition)));
}
