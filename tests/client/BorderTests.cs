/*
 * Reads the compiled client and its debug symbols to find types that are used across folders which
 * must not know each other. The static constructor of Program does the work once for all cases: it
 * first maps each outermost type to its source files, then gathers the types named in signatures,
 * fields and method bodies. Found collects these types, Read walks the instructions of a body, and
 * Tell turns the result into entries of Uses. The test then only filters Uses by folder.
 */
using System.Collections.Immutable;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;

namespace KalnClient.Tests;

/// <summary>Which folders of the client may know each other. Read from the compiled program, so that no name is mistaken for another. Constants leave no trace there.</summary>
public sealed class BorderTests
{
    /// <summary>The parts of a class know each other, so none may lie on the other side.</summary>
    [Theory]
    [InlineData("ui", "battleview")]
    [InlineData("art", "ui")]
    [InlineData("art", "battleview")]
    public void UsesNothingThatTheOtherDeclares(string folder, string other)
    {
        // A type with parts in several folders counts as a fault as soon as one of its files lies
        // in the other folder.
        var faults = from use in Program.Uses
                     where use.From.StartsWith(folder + "/", StringComparison.Ordinal)
                     let there = Array.Find(use.To, file => file.StartsWith(other + "/", StringComparison.Ordinal))
                     where there != null
                     select $"{use.From} uses {use.Name} of {there}";
        // Comparing with an empty list makes a failure show all faults at once, each a single time
        // and in a stable order.
        Assert.Equal([], faults.Distinct().Order());
    }

    /// <summary>What the program tells of its types, and of the files that they stand in.</summary>
    private static class Program
    {
        /// <summary>What the compiler writes where a type has no code.</summary>
        private static readonly Guid _documentsOfType = new("932E74BC-DBA9-4478-8D46-0F32A7BAB3D3");
        /// <summary>
        /// Opcode values are signed 16-bit numbers, so those of two bytes are negative. The mask
        /// turns -511 into 0xFE01, the same key that Read builds from the bytes FE and 01.
        /// </summary>
        private static readonly Dictionary<int, OperandType> _operands = typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value & 0xFFFF, code => code.OperandType);

        public static readonly List<(string From, string Name, string[] To)> Uses = [];

        /// <summary>
        /// Field initializers run before this body, so _operands and Uses are ready here.
        /// </summary>
        static Program()
        {
            // MenuSystems serves only to find the assembly of the client.
            var path = typeof(MenuSystems).Assembly.Location;
            using PEReader file = new(File.OpenRead(path));
            // Without symbols no type has a file, and the test would find nothing to object to, so
            // their absence must fail.
            Assert.True(file.TryOpenAssociatedPortablePdb(path, File.OpenRead, out var symbols, out _));
            using (symbols)
            {
                // Type and method handles fit both readers, because portable symbols number their
                // methods as the program does.
                var (program, sources) = (file.GetMetadataReader(), symbols!.GetMetadataReader());
                // Keeps what follows the client folder, as in ui/Shop.cs. A path without that
                // folder stays whole.
                string Place(DocumentHandle document) => sources.GetString(sources.GetDocument(document).Name).Replace('\\', '/').Split("/src/client/")[^1];

                // What the compiler makes for a type, such as a closure, lies inside it
                TypeDefinitionHandle Outermost(TypeDefinitionHandle type) => program.GetTypeDefinition(type).GetDeclaringType() is { IsNil: false } outer ? Outermost(outer) : type;
                // Nested types get an entry too, but only that of the outermost type is filled, so
                // look up files through Outermost.
                var files = program.TypeDefinitions.ToDictionary(type => type, _ => new HashSet<string>());
                // This pass must be complete before the next begins, since a type may use another
                // that comes later in the table.
                foreach (var type in program.TypeDefinitions)
                {
                    foreach (var method in program.GetTypeDefinition(type).GetMethods())
                        foreach (var point in sources.GetMethodDebugInformation(method).GetSequencePoints()) files[Outermost(type)].Add(Place(point.Document));
                    // Interfaces and enums often have no method with code. For them the symbols
                    // hold a list of document row numbers, packed as compressed integers.
                    foreach (var info in sources.GetCustomDebugInformation(type).Select(sources.GetCustomDebugInformation).Where(info => sources.GetGuid(info.Kind) == _documentsOfType))
                        for (var list = sources.GetBlobReader(info.Value); list.RemainingBytes > 0;) files[Outermost(type)].Add(Place(MetadataTokens.DocumentHandle(list.ReadCompressedInteger())));
                }

                foreach (var type in program.TypeDefinitions)
                {
                    var it = program.GetTypeDefinition(type);
                    Found found = new(program);
                    found.Add(it.BaseType);
                    foreach (var parent in it.GetInterfaceImplementations()) found.Add(program.GetInterfaceImplementation(parent).Interface);
                    foreach (var field in it.GetFields()) program.GetFieldDefinition(field).DecodeSignature(found, null);
                    // Methods without sequence points, such as abstract ones, name no file of
                    // their own, so their signatures are counted with the type.
                    foreach (var method in it.GetMethods().Where(method => sources.GetMethodDebugInformation(method).SequencePointsBlob.IsNil)) program.GetMethodDefinition(method).DecodeSignature(found, null);
                    // Of a class with parts in several folders nobody knows where its fields stand
                    var own = files[Outermost(type)];
                    // A type without a known file has zero folders and is skipped as well, so
                    // First never meets an empty set.
                    if (own.Select(place => place.Split('/')[0]).Distinct().Count() == 1) Tell(own.First(), found);
                    foreach (var method in it.GetMethods())
                    {
                        // The cast to a nullable handle matters: the handle is a struct, and
                        // without the cast a method without points would yield a default handle
                        // instead of null.
                        if (sources.GetMethodDebugInformation(method).GetSequencePoints().Select(point => (DocumentHandle?)point.Document).FirstOrDefault() is not { } document) continue;
                        // A fresh collector for each method ties its uses to the file in which
                        // that method stands, even if the class has several.
                        found = new(program);
                        var definition = program.GetMethodDefinition(method);
                        definition.DecodeSignature(found, null);
                        var body = file.GetMethodBody(definition.RelativeVirtualAddress);
                        if (!body.LocalSignature.IsNil) program.GetStandaloneSignature(body.LocalSignature).DecodeLocalSignature(found, null);
                        Read(body.GetILReader(), found);
                        Tell(Place(document), found);
                    }
                }

                void Tell(string from, Found found)
                {
                    // Closures and other nested types count as their outermost type. Types without
                    // files are passed over, and so are those with a part in the using file
                    // itself.
                    foreach (var type in found.Types.Select(Outermost).Distinct())
                        if (files[type] is { Count: > 0 } to && !to.Contains(from)) Uses.Add((from, program.GetString(program.GetTypeDefinition(type).Name), [.. to]));
                }
            }
        }

        /// <summary>
        /// Each operand must be skipped by its exact length, or the next byte would be taken for an
        /// opcode and all that follows misread.
        /// </summary>
        private static void Read(BlobReader code, Found found)
        {
            while (code.RemainingBytes > 0)
            {
                int value = code.ReadByte();
                if (value == 0xFE) value = value << 8 | code.ReadByte();
                switch (_operands[value])
                {
                    case OperandType.InlineNone: break;
                    case OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar: code.Offset++; break;
                    case OperandType.InlineVar: code.Offset += 2; break;
                    case OperandType.InlineI8 or OperandType.InlineR: code.Offset += 8; break;
                    // A switch holds its number of targets and then four bytes for each, so three
                    // targets take 4 + 12 bytes.
                    case OperandType.InlineSwitch:
                        var ways = code.ReadInt32();
                        code.Offset += ways * 4;
                        break;
                    case OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok or OperandType.InlineType: found.Add(MetadataTokens.EntityHandle(code.ReadInt32())); break;
                    // What is left has four bytes: long branches, 32-bit numbers, strings and
                    // signatures.
                    default: code.Offset += 4; break;
                }
            }
        }
    }

    /// <summary>Collects the program's own types from whatever names them.</summary>
    private sealed class Found(MetadataReader program) : ISignatureTypeProvider<int, object?>
    {
        public HashSet<TypeDefinitionHandle> Types { get; } = [];

        /// <summary>
        /// Follows a handle to the program's own types. Kinds without a case, such as references to
        /// types of other assemblies, add nothing.
        /// </summary>
        public void Add(EntityHandle it)
        {
            // Interfaces, for one, have no base type.
            if (it.IsNil) return;
            switch (it.Kind)
            {
                case HandleKind.TypeDefinition: Types.Add((TypeDefinitionHandle)it); break;
                // A constructed type such as a list of an own type hides that type in its
                // signature. Decoding calls back into this object, which notes it.
                case HandleKind.TypeSpecification: program.GetTypeSpecification((TypeSpecificationHandle)it).DecodeSignature(this, null); break;
                case HandleKind.FieldDefinition: Types.Add(program.GetFieldDefinition((FieldDefinitionHandle)it).GetDeclaringType()); break;
                case HandleKind.MethodDefinition: Types.Add(program.GetMethodDefinition((MethodDefinitionHandle)it).GetDeclaringType()); break;
                case HandleKind.MemberReference: Add(program.GetMemberReference((MemberReferenceHandle)it).Parent); break;
                // Both the generic method and its type arguments may name own types.
                case HandleKind.MethodSpecification:
                    var method = program.GetMethodSpecification((MethodSpecificationHandle)it);
                    Add(method.Method);
                    method.DecodeSignature(this, null);
                    break;
            }
        }

        /// <summary>
        /// The numbers returned by these methods mean nothing. Decoding is done only for this side
        /// effect, and the condition merely lets Add stand in an expression.
        /// </summary>
        public int GetTypeFromDefinition(MetadataReader reader, TypeDefinitionHandle handle, byte rawTypeKind) => Types.Add(handle) ? 1 : 0;
        public int GetTypeFromSpecification(MetadataReader reader, object? context, TypeSpecificationHandle handle, byte rawTypeKind) => reader.GetTypeSpecification(handle).DecodeSignature(this, context);
        public int GetTypeFromReference(MetadataReader reader, TypeReferenceHandle handle, byte rawTypeKind) => 0;
        public int GetPrimitiveType(PrimitiveTypeCode typeCode) => 0;
        public int GetArrayType(int elementType, ArrayShape shape) => 0;
        public int GetSZArrayType(int elementType) => 0;
        public int GetByReferenceType(int elementType) => 0;
        public int GetPointerType(int elementType) => 0;
        public int GetPinnedType(int elementType) => 0;
        public int GetFunctionPointerType(MethodSignature<int> signature) => 0;
        /// <summary>
        /// The decoder visits the generic type and its arguments before it calls this, so they are
        /// noted already. The same holds for arrays, pointers and modified types.
        /// </summary>
        public int GetGenericInstantiation(int genericType, ImmutableArray<int> typeArguments) => 0;
        public int GetGenericMethodParameter(object? context, int index) => 0;
        public int GetGenericTypeParameter(object? context, int index) => 0;
        public int GetModifiedType(int modifier, int unmodifiedType, bool isRequired) => 0;
    }
}
